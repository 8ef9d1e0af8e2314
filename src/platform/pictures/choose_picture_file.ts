/**
 * Lets the person choose a picture: a phone offers its gallery. Undefined when they choose none. Call it from a
 * tap, which browsers ask for.
 */
export function choosePictureFile(): Promise<File | undefined> {
  const input = document.createElement('input');
  input.type = 'file';
  // An iPhone makes one of these of what it has photographed.
  input.accept = 'image/png,image/jpeg,image/gif,image/webp';
  input.hidden = true;
  document.body.append(input);
  return new Promise((resolve) => {
    const end = () => {
      input.remove();
      resolve(input.files?.[0]);
    };
    input.addEventListener('change', end);
    input.addEventListener('cancel', end);
    input.click();
  });
}
