// @vitest-environment jsdom
import { execFileSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import type { CapacitorConfig } from '@capacitor/cli';
import { build } from '../src/environments/build.production.example';

/** The plug-ins without a native side, and why. */
const WITHOUT = {
  Analytics: "its vendor's package and key are a deployment's",
  Push: 'likewise',
  Tuya: 'likewise',
  Wechat: 'likewise',
  DialogWifi: "the protocol of the locks' modules is not known",
  WifiProvisioning: 'that of the Bluetooth devices neither',
  LabelScanner: 'the plain scanner steps in',
};
/** What only one system needs. */
const ONLY = { android: ['AppPackage'], ios: ['NativePlayer'] };

/** What iOS wants a reason for, in the user's words, by how the native code asks for it. */
const USAGE: [string, RegExp][] = [
  ['NSBluetoothAlwaysUsageDescription', /CBCentralManager\(/],
  ['NSCameraUsageDescription', /requestAccess\(for: \.video\)/],
  ['NSFaceIDUsageDescription', /LAContext\(\)/],
  ['NSLocalNetworkUsageDescription', /NetServiceBrowser\(\)/],
  ['NSLocationWhenInUseUsageDescription', /requestWhenInUseAuthorization\(\)/],
  ['NSMicrophoneUsageDescription', /requestAccess\(for: \.audio\)/],
  ['NSPhotoLibraryAddUsageDescription', /PHAssetCreationRequest/],
  ['NSPhotoLibraryUsageDescription', /requestAuthorization\(for: \.readWrite\)/],
];

/** What the App Store wants a reason for, too, by how the native code uses it. */
const REASONS: [string, RegExp][] = [
  ['UserDefaults', /UserDefaults/],
  ['FileTimestamp', /creationDate|modificationDate/i],
  ['SystemBootTime', /systemUptime|mach_absolute_time/],
  ['DiskSpace', /volumeAvailableCapacity|systemFreeSize/],
  ['ActiveKeyboards', /activeInputModes/],
];

const MANIFEST = 'android/app/src/main/AndroidManifest.xml';
const PLIST = 'ios/App/App/Info.plist';
/**
 * These are written by `cap sync`. The tests let it rewrite copies of them and compare the result
 * with the files here.
 */
const GENERATED = [
  'android/capacitor.settings.gradle',
  'android/app/capacitor.build.gradle',
  'ios/App/CapApp-SPM/Package.swift',
];
const XCODE = 'ios/App/App.xcodeproj/project.pbxproj';

const read = (path: string) => readFileSync(path, 'utf8');
/**
 * A missing folder counts as empty. The kinds are matched against the path below the folder, so a
 * pattern without a slash, anchored at both ends, finds only files that lie directly in it.
 */
const filesIn = (folder: string, kinds: RegExp) =>
  (existsSync(folder) ? readdirSync(folder, { encoding: 'utf8', recursive: true }) : [])
    .filter((path) => kinds.test(path) && !/\/(build|[Tt]ests?|Pods)\//.test(path))
    .map((path) => join(folder, path));
/**
 * Gives the first group of each match. The pattern needs the g flag, or matchAll throws.
 */
const matches = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, it]) => it!);

const { dependencies, version } = JSON.parse(read('package.json')) as {
  dependencies: object;
  version: string;
};
/**
 * A dependency counts as a plug-in when its own package.json has a "capacitor" entry.
 */
const packages = Object.keys(dependencies)
  .map((name) => `node_modules/${name}`)
  .filter((folder) => 'capacitor' in (JSON.parse(read(`${folder}/package.json`)) as object));
const sources = (system: 'android' | 'ios') =>
  packages.flatMap((folder) => filesIn(`${folder}/${system}`, /\.(java|kt|swift|m)$/)).map(read);
/**
 * The full text of each native source file, read once, since several tests search it.
 */
const native = { android: sources('android'), ios: sources('ios') };

/** The names that JavaScript knows them by, by their classes. */
const NAMES = {
  android: /@CapacitorPlugin\(\s*name = "(?<name>\w+)"[^]*?\bclass (?<owner>\w+)/,
  ios: /@objc\((?<owner>\w+)\)[^]*?jsName = "(?<name>\w+)"|CAP_PLUGIN\((?<macro>\w+), "(?<called>\w+)"/,
};

/** Where `cap sync` lists the classes that the phone is to load. */
const LISTS = {
  android: ['android/app/src/main/assets/capacitor.plugins.json', /"classpath": "[\w.]+\.(\w+)"/g],
  ios: ['ios/App/App/capacitor.config.json', /^\t\t"(\w+)",?$/gm],
} as const;

/** A copy of the projects, after `cap sync`. */
let synced: string;
// The sync runs in a temporary folder, so that it cannot change the projects it is to be compared
// with.
beforeAll(() => {
  // relative() compares paths as text and follows no links. On macOS the temporary folder lies
  // behind one, so its real path is taken from the start.
  synced = mkdtempSync(join(realpathSync(tmpdir()), 'corvant-'));
  for (const part of ['package.json', 'capacitor.config.ts', ...GENERATED, PLIST, XCODE]) {
    cpSync(part, join(synced, part));
  }
  // Linked rather than copied, by their real paths. The sync therefore writes paths that lead from
  // the temporary folder back to this one, which the first test translates.
  for (const part of ['node_modules', 'native'])
    symlinkSync(realpathSync(part), join(synced, part));
  for (const part of ['dist/production/browser', 'android/app/src/main/assets']) {
    mkdirSync(join(synced, part), { recursive: true });
  }
  // The sync wants a web folder with an index.html to copy. A bare page is enough, so these tests
  // need no build of the app.
  writeFileSync(join(synced, 'dist/production/browser/index.html'), '<html></html>');
  // Its own command refuses Node.js 20, where it works all the same.
  const sync = ['-e', "require('@capacitor/cli').run()", 'cap', 'sync'];
  // After -e, Node.js puts the further words straight behind its own path in process.argv, so
  // "cap" takes the place of the script's name and "sync" is read as the command. A failing sync
  // throws, and no test runs.
  execFileSync(process.execPath, sync, { cwd: synced, stdio: 'pipe' });
}, 120_000);
// This removes the links themselves and doesn't follow them, so node_modules and native stay
// whole.
afterAll(() => rmSync(synced, { recursive: true, force: true }));

describe('the phone projects', () => {
  it.each(GENERATED)('are in step with the packages (npx cap sync mends it): %s', (path) => {
    const folder = path.startsWith('ios') ? 'ios/App/CapApp-SPM' : 'android';
    // With the copy in /tmp/corvant-x and the project in /work/app, the way from the android
    // folder is "../../../work/app" in the copy and ".." here. Swapping the first for the second
    // leaves only real differences between the files.
    const far = relative(join(synced, folder), process.cwd());
    const near = relative(folder, '.');
    expect(read(join(synced, path)).replaceAll(far, near)).toBe(read(path));
  });

  it.each(['android', 'ios'] as const)('have a native side for each plug-in on %s', (system) => {
    const [list, owner] = LISTS[system];
    // The classes that the sync listed for loading. A native class that isn't among them doesn't
    // count below, even if its source is there.
    const listed = matches(read(join(synced, list)), owner);
    const there = native[system].flatMap((source) => {
      // The iOS pattern has two forms, and the groups of the one that didn't match are undefined;
      // hence each ?? picks the form that did. A source without a plug-in yields no names and
      // drops out.
      const { owner, name, macro, called } = NAMES[system].exec(source)?.groups ?? {};
      return listed.includes((owner ?? macro)!) ? [name ?? called] : [];
    });
    // The names that the app passes to phonePlugin, from the files directly in the platform folder
    // whose names don't begin with "phone".
    const asked = filesIn('src/app/platform', /^(?!phone)[\w-]+\.ts$/).flatMap((path) =>
      matches(read(path), /phonePlugin<\w+>\(\s*'(\w+)'/g),
    );
    // Shows at once when the pattern above no longer fits the way plug-ins are asked for.
    expect(asked.length).toBeGreaterThan(30);
    // What only the other system needs may be missing here: on Android that is NativePlayer, on
    // iOS AppPackage.
    const needless = ONLY[system === 'android' ? 'ios' : 'android'];
    const missing = asked.filter((name) => !there.includes(name) && !needless.includes(name));
    // This holds both ways: a plug-in without a native side must stand in WITHOUT, and one that
    // gains a native side must leave it.
    expect(missing.sort()).toEqual(Object.keys(WITHOUT).sort());
  });

  it('declare every permission that the app and its plug-ins ask Android for', () => {
    // Permissions come from two places, the app's own list and the Java or Kotlin code of the
    // plug-ins. The Set below keeps one asked for in both from being reported twice.
    const asked = [
      ...matches(read('src/app/platform/permissions.ts'), /'([A-Z_]+)'/g),
      ...native.android.flatMap((source) => matches(source, /\bManifest\.permission\.([A-Z_]+)/g)),
    ];
    const declared = matches(
      read(MANIFEST),
      /uses-permission android:name="android\.permission\.(\w+)"/g,
    );
    // Only for files of other apps, which this one leaves alone.
    expect([...new Set(asked)].filter((name) => !declared.includes(name))).toEqual([
      'READ_EXTERNAL_STORAGE',
    ]);
  });

  it('have a page that says what to update where the web view is too old', () => {
    // Read from the copy, where the sync has just written it out of capacitor.config.ts; so the
    // page is held to the present settings.
    const { server, android } = JSON.parse(
      read(join(synced, 'android/app/src/main/assets/capacitor.config.json')),
    ) as Required<CapacitorConfig>;
    const page = read(`src/${server.errorPath}`);
    expect(page).toContain(`>= ${android.minWebViewVersion})`);
    // The split parts the text before the English block from the block itself, and each part must
    // name both versions. The \b keeps 60 from being found in 160.
    for (const part of page.split('<div lang="en">')) {
      expect(part).toMatch(RegExp(`\\b${android.minWebViewVersion}\\b`));
      expect(part).toMatch(RegExp(`\\b${android.minHuaweiWebViewVersion}\\b`));
    }
  });

  it('give iOS a reason for what they ask for, in both languages', () => {
    // [^<]+ leaves out a key whose reason is empty, which then fails the comparison.
    const english = matches(read(PLIST), /<key>(NS\w+UsageDescription)<\/key>\s*<string>[^<]+/g);
    const chinese = matches(
      read('ios/App/App/zh-Hans.lproj/InfoPlist.strings'),
      /^(\w+) = ".+";$/gm,
    );
    const asked = USAGE.filter(([, use]) => native.ios.some((source) => use.test(source)));
    // The order counts, too: the keys in both files must stand in the order of USAGE. A key for
    // something that no plug-in uses any longer fails like a missing one.
    expect(asked.map(([key]) => key)).toEqual(english);
    expect(chinese).toEqual(english);
  });

  it('tell the App Store why they use what can tell phones apart', () => {
    const told = matches(
      read('ios/App/App/PrivacyInfo.xcprivacy'),
      /<string>NSPrivacyAccessedAPICategory(\w+)</g,
    );
    const used = REASONS.filter(([, use]) => native.ios.some((source) => use.test(source)));
    // Here as well, the file must list the categories in the order of REASONS, and none that is
    // unused.
    expect(told).toEqual(used.map(([category]) => category));
    // Cuts out the build phase up to its first ");". The file must be in that list, because a
    // mention elsewhere in the project wouldn't put it into the app.
    const resources = /PBXResourcesBuildPhase;[^]*?\);/.exec(read(XCODE))?.[0];
    expect(resources).toContain('/* PrivacyInfo.xcprivacy in Resources */');
  });

  it('look for the gateways under the name that the app browses for', () => {
    // The pattern leaves off the final dot: '_http._tcp.' in the service would be looked for as
    // '_http._tcp' in the property list.
    const [service] = matches(read('src/app/service/bonjour.service.ts'), /type: '([\w.]+)\.'/g);
    // Without a match, the pattern below would search for the word "undefined" and fail with a
    // misleading message.
    expect(service).toBeTruthy();
    expect(read(PLIST)).toMatch(
      new RegExp(`<key>NSBonjourServices</key>\\s*<array>\\s*<string>${service}</string>`),
    );
  });

  // Nobody would miss them but people with the app on their phones.
  it.each([
    ['finds what it has stored', 'capacitor.config.ts', /^ +androidScheme: 'http',$/m],
    [
      'keeps the clock readable after a scan',
      'capacitor.config.ts',
      /^ +StatusBar: \{ style: 'LIGHT' \},$/m,
    ],
    ['reaches a gateway in the house', PLIST, /<key>NSAllowsLocalNetworking<\/key>\s*<true\/>/],
    ['opens a link in the app that runs', MANIFEST, /^ +android:launchMode="singleTask"$/m],
    ['leaves no copy in a backup', MANIFEST, /^ +android:allowBackup="false"$/m],
  ])('have the line by which the app %s', (_, path, line) => {
    // The patterns are tied to whole lines where they begin with ^, so a setting that is commented
    // out doesn't pass.
    expect(read(path)).toMatch(line);
  });

  it('agree on who the app is', () => {
    const gradle = read('android/app/build.gradle');
    const xcode = read(XCODE);
    const [id] = matches(read('capacitor.config.ts'), /appId: '([\w.]+)'/g);
    const ids = [
      ...matches(gradle, /applicationId "(.+)"/g),
      ...matches(xcode, /PRODUCT_BUNDLE_IDENTIFIER = (.+);/g),
    ];
    // The length is part of the check: Gradle's and Xcode's entries must come to three in all,
    // each equal to the id in the Capacitor settings.
    expect(ids).toEqual([id, id, id]);
    const versions = [
      ...matches(gradle, /versionName "(.+)"/g),
      ...matches(xcode, /MARKETING_VERSION = (.+);/g),
    ];
    // The version in package.json is the measure, so raising it there means raising it in both
    // projects.
    expect(versions).toEqual([version, version, version]);
    expect(read('ios/App/App/App.entitlements')).toContain(`<string>${build.groupId}</string>`);
    const schemes = [
      ...matches(read(MANIFEST), /android:scheme="(\w+)"/g),
      ...matches(read(PLIST), /<key>CFBundleURLSchemes<\/key>\s*<array>\s*<string>(\w+)</g),
    ];
    expect(schemes).toEqual(['corvantsh', 'corvantsh']);
  });

  it('have only files that a phone can read', () => {
    const files = [
      ...filesIn('android/app/src/main', /\.xml$/),
      ...filesIn('ios/App/App', /\.(plist|entitlements|storyboard|xcprivacy)$/),
    ];
    // A moved folder would give an empty list, and the check for damage would pass without reading
    // anything.
    expect(files.length).toBeGreaterThan(8);
    // DOMParser, which jsdom provides here, doesn't throw on broken XML but returns a document
    // with a parsererror element in it.
    const damaged = files.filter((path) =>
      new DOMParser().parseFromString(read(path), 'text/xml').querySelector('parsererror'),
    );
    expect(damaged).toEqual([]);
  });
});
