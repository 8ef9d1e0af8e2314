/**
 * A file, link or picture that is dropped where nothing takes it would open in the app's place. Words can still be
 * dropped on a field.
 */
addEventListener('dragover', (event) => {
  const { dataTransfer, target } = event;
  if (event.defaultPrevented || !dataTransfer) return;
  const isField = target instanceof Element && target.matches('input, textarea');
  if (isField && !dataTransfer.types.includes('Files')) return;
  event.preventDefault();
  dataTransfer.dropEffect = 'none';
});

export {};
