import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import { createPage } from '../pages/create_page.ts';
import { expandedViewsKey } from '../tree/expanded_views.ts';
import { type View, viewCacheKey } from './view_cache.ts';

export type ViewEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'setIsExpanded'; readonly isExpanded: boolean }
  | { readonly type: 'rename'; readonly newName: string }
  | { readonly type: 'delete' }
  | { readonly type: 'duplicate' }
  | { readonly type: 'toggleFavorite' }
  /** Makes a page inside this one and opens it. */
  | { readonly type: 'createView'; readonly layoutType: ViewLayoutPB }
  /** Moves another page, which was dropped on this one: its own row may have scrolled away. */
  | {
      readonly type: 'move';
      readonly from: Pick<View, 'id'>;
      readonly newParentId: string;
      readonly prevId?: string;
    };

export interface ViewState {
  /** As the core last reported it. Stays when the page goes to the trash. */
  readonly view: View;
  readonly isExpanded: boolean;
}

/**
 * One page, and what can be done with it. A change shows when the core has made it; if it refuses, the
 * person is told why and nothing has changed.
 */
export class ViewBloc extends Bloc<ViewEvent, ViewState> {
  readonly #cache = services.get(viewCacheKey);
  readonly #expanded = services.get(expandedViewsKey);

  constructor(view: View) {
    super({ view, isExpanded: services.get(expandedViewsKey).isViewExpanded(view.id) });
  }

  protected override async handle(event: ViewEvent): Promise<void> {
    const { id } = this.state.view;
    switch (event.type) {
      case 'initial':
        this.onClose(this.#cache.subscribe(this.#read));
        this.onClose(this.#expanded.subscribe(this.#read));
        return this.#read();
      case 'setIsExpanded':
        return this.#expanded.setExpanded(id, event.isExpanded);
      case 'rename':
        await runCommand(send('UpdateView', { viewId: id, name: event.newName }));
        return;
      case 'delete':
        await runCommand(send('DeleteView', { items: [id] }));
        return;
      case 'duplicate':
        await runCommand(send('DuplicateView', { id }));
        return;
      case 'toggleFavorite':
        await runCommand(send('ToggleFavorite', { items: [id] }));
        return;
      case 'createView':
        return createPage({ parentViewId: id, layout: event.layoutType });
      case 'move': {
        const { from, newParentId, prevId } = event;
        await runCommand(send('MoveNestedView', { viewId: from.id, newParentId, prevViewId: prevId }));
      }
    }
  }

  readonly #read = (): void => {
    const { id } = this.state.view;
    this.emit({
      view: this.#cache.view(id) ?? this.state.view,
      isExpanded: this.#expanded.isViewExpanded(id),
    });
  };
}
