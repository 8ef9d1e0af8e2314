import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { holdUnsaved, type Unsaved } from '~/bridge/unsaved/unsaved.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { writeFirstLineKey } from './first_line.ts';

/** What was typed for a new page before that had a text. */
interface FirstWords extends Unsaved {
  readonly kind: 'firstWords';
  readonly text: string;
  readonly parentViewId: string;
  readonly index?: number | undefined;
  /** Undefined until the core has made the page. */
  readonly viewId: string | undefined;
}

let count = 0;

/** Holds them until the function that it returns is called. Each page has its own: a refused one may be tried again. */
export const holdFirstWords = (describe: () => Omit<FirstWords, 'kind'>): (() => void) =>
  holdUnsaved(`first words ${count++}`, (): FirstWords | undefined => {
    const words = describe();
    return words.text.trim() ? { kind: 'firstWords', ...words } : undefined;
  });

/** Makes the page that an earlier one couldn't make any more, and writes them there. False when that may work later. */
export async function takeUpFirstWords({ text, viewId, ...place }: FirstWords): Promise<boolean> {
  const page = await (viewId
    ? send('GetView', { value: viewId })
    : send('CreateView', { ...place, layout: ViewLayoutPB.Document }));
  if (page.kind === 'failure') return !mayWorkLater(page.failure.code);
  const { id } = page.value;
  // The page is there by now: a later start only writes in it.
  if (!(await services.get(writeFirstLineKey)(id, text)))
    holdFirstWords(() => ({ text, ...place, viewId: id }));
  return true;
}
