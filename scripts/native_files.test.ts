/*
 * Runs Capacitor's command line in a temporary project and reads what it and native_files.mjs
 * leave in the iPhone's and Android's files. The tests share that one project and build on each
 * other: the first adds ios, the second android, and the later ones sync what is already there. So
 * they need their order, and one of them run alone may find no platform. The last test needs no
 * project, as it hands withEntries a string.
 */
import { execFileSync } from 'node:child_process';
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { withEntries, withPermissions } from './native_files.mjs';

const root = join(import.meta.dirname, '..');
let project: string;

/** A project with nothing but what makes the phones' own files. */
beforeAll(() => {
  project = mkdtempSync(join(tmpdir(), 'nuvex-native-'));
  for (const folder of ['dist', 'scripts']) mkdirSync(join(project, folder));
  // The script is copied, not linked: it does its work only where process.argv[1] equals its own
  // resolved file name, which a link would make differ.
  for (const file of ['package.json', 'capacitor.config.json', 'scripts/native_files.mjs']) {
    copyFileSync(join(root, file), join(project, file));
  }
  // Without "/login-callback" in this page the script takes the build for one without accounts, so
  // the platforms start with no sign-in links.
  writeFileSync(join(project, 'dist/index.html'), '<!doctype html>');
  // Only a link, so removing the project afterwards leaves the real packages alone.
  symlinkSync(join(root, 'node_modules'), join(project, 'node_modules'));
});
afterAll(() => rmSync(project, { recursive: true, force: true }));

/** Starts Capacitor without its check for Node 22: what is used of it here works in Node 20, too. */
const run = "process.argv.splice(1, 0, 'cap'); require('@capacitor/cli').run()";
/**
 * After -e, Node puts no script path into process.argv. The 'cap' that `run` inserts fills that
 * place, so the words stand where a command line expects them. A command that fails throws, and
 * with it the test.
 */
const cap = (...words: string[]) =>
  execFileSync(process.execPath, ['-e', run, ...words], {
    cwd: project,
    stdio: ['ignore', 'ignore', 'inherit'],
  });

test('a new iPhone project says why the app wants the camera and the photos, and says it once', () => {
  cap('add', 'ios');
  // Goes over the same plist a second time, which would double the entries if old ones weren't
  // taken out first.
  cap('sync', 'ios');
  const plist = readFileSync(join(project, 'ios/App/App/Info.plist'), 'utf8');
  for (const key of ['NSCameraUsageDescription', 'NSPhotoLibraryAddUsageDescription']) {
    expect(plist.match(new RegExp(`<key>${key}</key>\\s*<string>[^<]+</string>`, 'g'))).toHaveLength(1);
  }
  expect(plist.trimEnd()).toMatch(/<\/dict>\s*<\/plist>$/);
});

test('a new Android project takes permissions, each once, and the mark for its notifications', () => {
  cap('add', 'android');
  const manifest = readFileSync(join(project, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
  // INTERNET is in the manifest already and keeps its first place; VIBRATE is new and goes last,
  // before the closing tag.
  const changed = withPermissions(manifest, ['INTERNET', 'VIBRATE']);
  expect(changed.match(/<uses-permission [^>]*>/g)).toEqual([
    '<uses-permission android:name="android.permission.INTERNET" />',
    '<uses-permission android:name="android.permission.SCHEDULE_EXACT_ALARM" />',
    '<uses-permission android:name="android.permission.VIBRATE" />',
  ]);
  expect(withPermissions(changed, ['VIBRATE'])).toBe(changed);
  // The store takes nothing that is made for an older Android.
  expect(readFileSync(join(project, 'android/variables.gradle'), 'utf8')).toContain('targetSdkVersion = 36');
  const config = JSON.parse(readFileSync(join(project, 'capacitor.config.json'), 'utf8'));
  const icon = `${config.plugins.LocalNotifications.smallIcon}.xml`;
  // The icon's name stands in both the config and the script, and this holds the two together.
  expect(existsSync(join(project, 'android/app/src/main/res/drawable', icon))).toBe(true);
});

test('Android’s backup takes the pages only where it is encrypted, and a new phone gets them in any case', () => {
  cap('sync', 'android');
  const main = join(project, 'android/app/src/main');
  const manifest = readFileSync(join(main, 'AndroidManifest.xml'), 'utf8');
  // Follows the name in the manifest's attribute to the file in the given folder, so a renamed
  // rule file fails here, too.
  const rules = (folder: string, attribute: string) => {
    const [, name] = manifest.match(new RegExp(`<application[^>]* android:${attribute}="@xml/(\\w+)"`))!;
    return readFileSync(join(main, 'res', folder, `${name}.xml`), 'utf8');
  };
  expect(manifest.match(/dataExtractionRules/g)).toHaveLength(1);
  expect(rules('xml', 'dataExtractionRules')).toMatch(
    /^<data-extraction-rules>\s*<cloud-backup disableIfNoEncryptionCapabilities="true" \/>\s*<\/data/,
  );
  const included = rules('xml-v28', 'fullBackupContent').match(/<include .*/g)!;
  for (const condition of ['clientSideEncryption', 'deviceToDeviceTransfer']) {
    expect(included).toContain(`<include domain="root" path="." requireFlags="${condition}" />`);
  }
  // An include without a condition would let a backup take pages unencrypted.
  expect(included.filter((rule) => !rule.includes('requireFlags'))).toEqual([]);
  // Phones older than Android 9 read this folder's file, and requireFlags means nothing to them,
  // so everything is excluded.
  expect(rules('xml', 'fullBackupContent')).not.toContain('include');
});

test('the phone hands links of a sign-in to the app where a build has accounts, and only there', () => {
  const page = join(project, 'dist/index.html');
  const files = () =>
    ['ios/App/App/Info.plist', 'android/app/src/main/AndroidManifest.xml'].map((path) =>
      readFileSync(join(project, path), 'utf8'),
    );
  // The state without accounts, to which the last sync must lead back to the letter.
  const before = files();
  writeFileSync(page, "<script>if (location.pathname === '/login-callback') {}</script>");
  cap('sync');
  cap('sync');
  const [plist, manifest] = files();
  // The scheme stands in the entry twice, as name and as scheme, but only the second is followed
  // by the array's end. So one match means one entry, even after two syncs.
  expect(plist!.match(/<string>app\.velquist\.nuvex<\/string>\s*<\/array>/g)).toHaveLength(1);
  expect(manifest!.match(/<intent-filter>.*?<\/intent-filter>/gs)).toEqual([
    expect.stringContaining('MAIN'),
    expect.stringContaining('login-callback'),
  ]);
  writeFileSync(page, '<!doctype html>');
  cap('sync');
  expect(files()).toEqual(before);
});

test('a reason that has changed takes the place of the old one', () => {
  const plist = '<plist>\n<dict>\n</dict>\n</plist>\n';
  const before = withEntries(plist, { NSCameraUsageDescription: 'Old' });
  // The ampersand is escaped before the angle bracket; the other way round, "&lt;" would become
  // "&amp;lt;".
  expect(withEntries(before, { NSCameraUsageDescription: 'Pots & <pans>' })).toBe(
    '<plist>\n<dict>\n\t<key>NSCameraUsageDescription</key>\n\t<string>Pots &amp; &lt;pans></string>\n</dict>\n</plist>\n',
  );
});
