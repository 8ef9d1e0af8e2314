// Writes into the phones' own projects what the app needs there. `npx cap add` makes them anew, so it calls this.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** Android's permissions, by their names without "android.permission.". */
const permissions = [
  // Without it, or where people take it back, reminders may be some minutes late.
  'SCHEDULE_EXACT_ALARM',
];

/** The mark on Android's notifications, which has no colours of its own. capacitor.config.json names it. */
const noticeIcon = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
    <path android:fillColor="#fff" android:pathData="M3 4h4.200c.7 0 1.300.4 1.600 1l6.200 11.800-2.200 4.200c-.6 1.100-2.200 1.100-2.800 0L1.700 6C1.200 5 1.900 4 3 4Z" />
    <path android:fillColor="#9fff" android:pathData="M14.300 5c.3-.6.9-1 1.600-1h5c1 0 1.700 1 1.200 2l-4.800 9.600-4-7.500c-.3-.5-.3-1 0-1.500Z" />
</vector>
`;

/** All that the app keeps: its pages lie with the web view's data, in "root". */
const wholeApp = (condition) =>
  ['root', 'file', 'database', 'sharedpref']
    .map((domain) => `    <include domain="${domain}" path="." requireFlags="${condition}" />\n`)
    .join('');

/**
 * What Android's backup takes. It lies with others, so it takes the pages only where the phone's lock encrypts it; a new
 * phone gets them from the old one in any case. Three versions of Android ask for that in three ways, and the oldest
 * can't tell one from the other.
 */
const backupRules = {
  'xml/data_extraction_rules.xml': `<data-extraction-rules>
    <cloud-backup disableIfNoEncryptionCapabilities="true" />
</data-extraction-rules>
`,
  'xml-v28/backup_rules.xml': `<full-backup-content>
${wholeApp('clientSideEncryption')}${wholeApp('deviceToDeviceTransfer')}</full-backup-content>
`,
  'xml/backup_rules.xml': `<full-backup-content>
    <exclude domain="root" path="." />
    <exclude domain="file" path="." />
    <exclude domain="database" path="." />
    <exclude domain="sharedpref" path="." />
</full-backup-content>
`,
};

/** Entries of the iPhone's Info.plist. Those that end in "UsageDescription" are shown when the phone asks the person. */
const entries = {
  // The phone's own choice of a picture offers to take one, its share sheet to keep one. Without a reason both end the app.
  NSCameraUsageDescription: 'To put a photo that you take into a page.',
  NSPhotoLibraryAddUsageDescription: 'To save an image from a page to your photos.',
};

/** Has Android hand the app what a sign-in page leads back to. */
const loginFilter = `
            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="@string/custom_url_scheme" android:host="login-callback" />
            </intent-filter>`;

/** The same for an iPhone, which calls it an address type. */
const loginAddress = (scheme) => `\t<key>CFBundleURLTypes</key>
\t<array>
\t\t<dict>
\t\t\t<key>CFBundleURLName</key>
\t\t\t<string>${scheme}</string>
\t\t\t<key>CFBundleURLSchemes</key>
\t\t\t<array>
\t\t\t\t<string>${scheme}</string>
\t\t\t</array>
\t\t</dict>
\t</array>
`;

/** A build without accounts wants no links: what one with accounts has written goes again. */
const withLoginFilter = (manifest, hasAccounts) =>
  manifest.replace(loginFilter, '').replace(/(?=\s*<\/activity>)/, hasAccounts ? loginFilter : '');

const withLoginAddress = (plist, scheme, hasAccounts) =>
  plist
    .replace(loginAddress(scheme), '')
    .replace(/<\/dict>\s*<\/plist>\s*$/, (end) => (hasAccounts ? loginAddress(scheme) : '') + end);

export function withPermissions(manifest, names) {
  const lines = names
    .map((name) => `<uses-permission android:name="android.permission.${name}" />`)
    .filter((line) => !manifest.includes(line))
    .map((line) => `    ${line}\n`);
  return manifest.replace('</manifest>', `${lines.join('')}</manifest>`);
}

const backupAttributes =
  ' android:dataExtractionRules="@xml/data_extraction_rules" android:fullBackupContent="@xml/backup_rules"';

export const withBackupRules = (manifest) =>
  manifest.replace(backupAttributes, '').replace('<application', `$&${backupAttributes}`);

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
  if (existsSync(at('android'))) {
    const resources = { 'drawable/ic_stat_notice.xml': noticeIcon, ...backupRules };
    for (const [name, text] of Object.entries(resources)) {
      const path = at(`android/app/src/main/res/${name}`);
      mkdirSync(dirname(path), { recursive: true });
      writeFileSync(path, text);
    }
  }
  const { appId } = JSON.parse(readFileSync(at('capacitor.config.json'), 'utf8'));
  // Only such a build looks out for the link of a sign-in.
  const hasAccounts = readFileSync(at('dist/index.html'), 'utf8').includes('/login-callback');
  change(at('android/app/src/main/AndroidManifest.xml'), (text) =>
    withLoginFilter(withPermissions(withBackupRules(text), permissions), hasAccounts),
  );
  change(at('ios/App/App/Info.plist'), (text) =>
    withLoginAddress(withEntries(text, entries), appId, hasAccounts),
  );
}
