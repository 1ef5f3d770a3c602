// What the driver sheet tells whoever listens. Nobody has to.
export const zinkoHooks = {
  onCharacterHover(_id: string): void {},
  onCharacterSelect(_id: string): void {},
  onCharacterConfirm(_id: string): void {},
  onCharacterBack(): void {},
};
export type DriverSheetHooks = typeof zinkoHooks;
