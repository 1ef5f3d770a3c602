// What the player waits for at a table. One word at a time, and it stays as long as the wait.
import { lasting, type ToastKind } from '../../ui/toast.ts';

let take = (): void => {};

export function notice(text: string, kind?: ToastKind): void {
  take();
  take = lasting(text, kind);
}

export function forgetNotice(): void {
  take();
}
