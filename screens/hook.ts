// Tells whoever listens. A listener may come, go, be no function or fail.
import { semErro } from '../ui/attempt.ts';

export function tell<Hooks extends object, Name extends keyof Hooks>(hooks: Hooks | undefined, name: Name, ...told: Hooks[Name] extends (...told: infer Told) => void ? Told : never): void {
  const listener = hooks?.[name] as ((...told: unknown[]) => void) | undefined;
  if (typeof listener === 'function') semErro(() => listener.apply(hooks, told));
}
