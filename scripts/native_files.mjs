// Writes into the phones' own projects what the app needs there. `npx cap add` makes them anew, so it calls this.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Android's permissions, by their names without "android.permission.". */
const permissions = [];

/** Entries of the iPhone's Info.plist. Those that end in "UsageDescription" are shown when the phone asks the person. */
const entries = {
  // The phone's own choice of a picture offers to take one, its share sheet to keep one. Without a reason both end the app.
  NSCameraUsageDescription: 'To put a photo that you take into a page.',
  NSPhotoLibraryAddUsageDescription: 'To save an image from a page to your photos.',
};

export function withPermissions(manifest, names) {
  const lines = names
    .map((name) => `<uses-permission android:name="android.permission.${name}" />`)
    .filter((line) => !manifest.includes(line))
    .map((line) => `    ${line}\n`);
  return manifest.replace('</manifest>', `${lines.join('')}</manifest>`);
}

export function withEntries(plist, texts) {
  const escaped = (text) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  return Object.entries(texts).reduce((changed, [key, text]) => {
    const before = new RegExp(`\\t<key>${key}</key>\\s*<string>[^<]*</string>\\n`);
    const entry = `\t<key>${key}</key>\n\t<string>${escaped(text)}</string>\n`;
    return changed.replace(before, '').replace(/<\/dict>\s*<\/plist>\s*$/, (end) => entry + end);
  }, plist);
}

function change(path, edit) {
  if (existsSync(path)) writeFileSync(path, edit(readFileSync(path, 'utf8')));
}

if (process.argv[1] === import.meta.filename) {
  // The folder of the project, in which npx runs this.
  const at = (path) => join(process.cwd(), path);
  change(at('android/app/src/main/AndroidManifest.xml'), (text) => withPermissions(text, permissions));
  change(at('ios/App/App/Info.plist'), (text) => withEntries(text, entries));
}
