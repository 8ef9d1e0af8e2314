import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { expandedViewsKey, type FolderCategoryType } from './expanded_views.ts';

export type FolderEvent =
  | { readonly type: 'initial' }
  /** Folds the section or opens it; the other of the two when nothing is said. */
  | { readonly type: 'expandOrUnExpand'; readonly isExpanded?: boolean };

export interface FolderState {
  readonly type: FolderCategoryType;
  readonly isExpanded: boolean;
}

/** Whether one section of the page tree stands open. */
export class FolderBloc extends Bloc<FolderEvent, FolderState> {
  readonly #expanded = services.get(expandedViewsKey);

  constructor(type: FolderCategoryType) {
    super({ type, isExpanded: services.get(expandedViewsKey).isSectionExpanded(type) });
  }

  protected override handle(event: FolderEvent): void | Promise<void> {
    const { type } = this.state;
    if (event.type === 'expandOrUnExpand')
      return this.#expanded.setExpanded(type, event.isExpanded ?? !this.state.isExpanded);
    const read = () => this.emit({ type, isExpanded: this.#expanded.isSectionExpanded(type) });
    this.onClose(this.#expanded.subscribe(read));
    void this.#expanded.load();
    read();
  }
}
