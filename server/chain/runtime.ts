// The chain's own runtime. It has no Windows build: there this import fails, and the game goes on without paid modes.
export const { FailedTransactionMetadata, LiteSVM } = await import('litesvm');
export type LiteSVM = import('litesvm').LiteSVM;
export type FailedTransactionMetadata = import('litesvm').FailedTransactionMetadata;
export type TransactionMetadata = import('litesvm').TransactionMetadata;
