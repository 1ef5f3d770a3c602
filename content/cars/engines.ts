// Each car's engine as its maker tells it, in words for the player. In a file of its own, so that the title needn't wait for it.

interface EngineSheet {
  /**
   * Text for the player; renaming the engine leaves the key that finds its row untouched.
   */
  name: string;
  layout: string;
  /**
   * Holds units and thousands commas, so Number() would give NaN. The rotary's two chambers stay
   * written as a product, '2 × 654 cc'.
   */
  displacement: string;
  aspiration: string;
  power: string;
  torque: string;
  /**
   * Changing this text leaves the synthesised pitch alone: that follows `f0`, `gs`, `span` and
   * `bst` in the car's EngineProfile, which holds no rpm.
   */
  redline: string;
  /**
   * Describes in words what the car's EngineProfile sets in numbers; a change to one has to be
   * carried over to the other by hand.
   */
  sound: string;
}

/**
 * Rows are keyed by the `id` of a CarRecord, not by its `art`: 'phantom' finds a row, 'whale'
 * doesn't. The key type is plain string, so the compiler reports neither a car without a row nor a
 * misspelt id.
 */
export const MOTORES: Readonly<Record<string, EngineSheet>> = {
  revolto: {
    name: 'Nissan RB26DETT', layout: 'Inline-6 · DOHC 24V', displacement: '2,568 cc', aspiration: 'Twin turbo', power: '280 hp', torque: '392 N·m', redline: '8,000 rpm',
    sound: 'Twin-turbo straight-six with a metallic, high-revving wail and sharp turbo flutter.',
  },
  phantom: {
    name: 'BMW B58', layout: 'Inline-6 · DOHC 24V', displacement: '2,998 cc', aspiration: 'Twin-scroll turbo', power: '382 hp', torque: '500 N·m', redline: '7,000 rpm',
    sound: 'Smooth, deep inline-six with a hollow growl, twin-turbo chirps and overrun burble.',
  },
  blade: {
    name: 'Toyota 2JZ-GTE', layout: 'Inline-6 · DOHC 24V', displacement: '2,997 cc', aspiration: 'Sequential twin turbo', power: '320 hp', torque: '427 N·m', redline: '6,800 rpm',
    sound: 'Deep, full-bodied straight-six with a big turbo whistle and a long blow-off sigh.',
  },
  vice: {
    name: 'Mazda 13B-REW', layout: 'Twin-rotor Wankel', displacement: '2 × 654 cc', aspiration: 'Sequential twin turbo', power: '280 hp', torque: '314 N·m', redline: '8,000 rpm',
    sound: "High-pitched rotary buzz, lumpy 'brap' at idle and loud exhaust crackle.",
  },
  ronin: {
    name: 'Honda K20A', layout: 'Inline-4 · DOHC 16V i-VTEC', displacement: '1,998 cc', aspiration: 'Naturally aspirated', power: '220 hp', torque: '206 N·m', redline: '8,600 rpm',
    sound: 'Naturally aspirated four that screams to 8,600 rpm; the VTEC crossover opens it wide open.',
  },
  aurum: {
    name: 'Nissan SR20DET', layout: 'Inline-4 · DOHC 16V', displacement: '1,998 cc', aspiration: 'Single turbo', power: '250 hp', torque: '275 N·m', redline: '7,000 rpm',
    sound: 'Small-turbo four with an early whistle, raspy note, dry blow-off and drift pops.',
  },
};
