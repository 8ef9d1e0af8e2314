import { type ReactNode, useEffect, useState } from 'react';
import { type FileStorage, fileStorage } from '~/platform/file_storage.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ProblemPage } from './problem_page.tsx';

/** Says so where the browser keeps nothing: whatever else went wrong has come of it. */
export function StorageCheck({ children }: { children: ReactNode }) {
  const [storage, setStorage] = useState<FileStorage>();
  useEffect(() => void fileStorage().then(setStorage), []);
  // Without a secure connection no browser keeps anything.
  if (!isSecureContext || storage === 'open') return children;
  if (storage === 'closed') {
    return <ProblemPage title={t('start.closedWindow')} message={t('start.closedWindowHint')} />;
  }
  return storage && <ProblemPage title={t('start.noStorage')} message={t('start.noStorageHint')} />;
}
