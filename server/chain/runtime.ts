// The chain's own runtime. It has no Windows build: there this import fails, and the game goes on without paid modes.
import type * as runtime from 'litesvm';

export const { FailedTransactionMetadata, LiteSVM } = await import('litesvm');
export type LiteSVM = runtime.LiteSVM;
export type FailedTransactionMetadata = runtime.FailedTransactionMetadata;
export type TransactionMetadata = runtime.TransactionMetadata;
