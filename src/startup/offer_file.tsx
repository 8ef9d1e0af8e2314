import { createRoot } from 'react-dom/client';
import { MobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './offer_file.module.css';

/**
 * Offers a finished file with a button, and says whether that was tapped. It needs no stack of pages: a damaged store is
 * saved where nothing else works.
 */
export async function offerFile(name: string): Promise<boolean> {
  const dialog = document.createElement('dialog');
  dialog.className = css.dialog!;
  dialog.ariaLabel = name;
  document.body.append(dialog);
  const root = createRoot(dialog);
  const isWanted = await new Promise<boolean>((answer) => {
    root.render(<MobileConfirmDialog caption={name} confirmLabel={t('button.save')} onAnswer={answer} />);
    dialog.addEventListener('close', () => answer(false));
    // The pages beneath it have keys of their own.
    dialog.addEventListener('keydown', (event) => event.stopPropagation());
    dialog.showModal();
  });
  root.unmount();
  dialog.remove();
  return isWanted;
}
