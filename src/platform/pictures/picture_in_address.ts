/** The picture that an address holds itself, as "data:image/png;base64,…". Nothing where that can't be read. */
export function pictureInAddress(address: string): Blob {
  const data = address.slice(address.indexOf(',') + 1);
  const type = /^data:([\w/+.-]+)/i.exec(address)?.[1];
  try {
    const letters = atob(data.includes('%') ? decodeURIComponent(data) : data);
    return new Blob([Uint8Array.from(letters, (letter) => letter.charCodeAt(0))], { type });
  } catch {
    return new Blob([]);
  }
}

/** A picture as a `data:` address. */
export const addressWithPicture = (picture: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(picture);
  });
