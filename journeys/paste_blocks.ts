/** A block as the clipboard has it. */
export interface Block {
  readonly type: string;
  readonly data?: Readonly<Record<string, unknown>>;
  readonly children?: readonly Block[];
}

/** Called in the page. Puts the blocks where the caret is, as if they had been copied from another page. */
export function pasteBlocks(blocks: readonly Block[]): void {
  const copied = document.createElement('div');
  copied.dataset.inAppJson = JSON.stringify(blocks);
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/html', copied.outerHTML);
  const event = new ClipboardEvent('paste', { bubbles: true, cancelable: true });
  // Firefox ignores `clipboardData` in the constructor of the event.
  Object.defineProperty(event, 'clipboardData', { value: clipboardData });
  document.activeElement!.dispatchEvent(event);
}
