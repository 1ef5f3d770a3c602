// What the driver sheet tells whoever listens. Nobody has to.
import { semErro } from '../../../ui/attempt.ts';

export const zinkoHooks = {
  onCharacterHover(_id: string): void {},
  onCharacterSelect(_id: string): void {},
  onCharacterConfirm(_id: string): void {},
  onCharacterBack(): void {},
};
export type DriverSheetHooks = typeof zinkoHooks;

/** Looked up at each call: a listener may come, go or fail. */
export function hook<Name extends keyof DriverSheetHooks>(name: Name, ...told: Parameters<DriverSheetHooks[Name]>): void {
  const listener = globalThis.ZNK_ZINKO_HOOKS?.[name] as ((...told: unknown[]) => void) | undefined;
  if (typeof listener === 'function') semErro(() => listener(...told));
}
