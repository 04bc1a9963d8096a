import { chromium } from '@playwright/test';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { installedBrowser } from './browser.mjs';

// Makes the phones' icons from src/assets/icon.svg. Run it after a change of that picture.
const icon = readFileSync('src/assets/icon.svg', 'utf8');
const [from, to] = [...icon.matchAll(/stop-color="(.*?)"/g)].map(([, colour]) => colour);
const [, fill, path] = /<path fill="(.*?)".* d="(.*?)"/.exec(icon) ?? [];

const ANDROID = 'android/app/src/main/res/';
const IOS = 'ios/App/App/Assets.xcassets/';
const SCHEMA = 'xmlns:android="http://schemas.android.com/apk/res/android"';

write(
  'drawable/ic_launcher_background.xml',
  `<shape ${SCHEMA}>
    <gradient android:angle="315" android:startColor="${from}" android:endColor="${to}" />
</shape>`,
);
// Of the 108 points, a launcher shows 72 at most.
write(
  'drawable/ic_launcher_foreground.xml',
  `<vector ${SCHEMA}
    android:width="108dp"
    android:height="108dp"
    android:viewportWidth="108"
    android:viewportHeight="108">
    <group android:translateX="33" android:translateY="34" android:scaleX="1.75" android:scaleY="1.75">
        <path android:fillColor="${fill}" android:pathData="${path}" />
    </group>
</vector>`,
);
write(
  'mipmap-anydpi-v26/ic_launcher.xml',
  `<adaptive-icon ${SCHEMA}>
    <background android:drawable="@drawable/ic_launcher_background" />
    <foreground android:drawable="@drawable/ic_launcher_foreground" />
    <monochrome android:drawable="@drawable/ic_launcher_foreground" />
</adaptive-icon>`,
);

const browser = await chromium.launch({ executablePath: installedBrowser() });
// iOS rounds the corners itself, and refuses an icon with transparent ones.
await draw(icon.replace(/ rx="\d+"/, ''), 1024, 'AppIcon.appiconset/icon.png', false);
for (const scale of [1, 2, 3]) {
  const logo = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 -0.5 24 24"><path fill="${fill}" d="${path}"/></svg>`;
  await draw(logo, 112 * scale, `Splash.imageset/logo-${scale}x.png`, true);
}
await browser.close();

/** @param {string} file @param {string} content */
function write(file, content) {
  mkdirSync(ANDROID + file.split('/')[0], { recursive: true });
  writeFileSync(ANDROID + file, `<?xml version="1.0" encoding="utf-8"?>\n${content}\n`);
}

/** @param {string} svg @param {number} size @param {string} file @param {boolean} clear */
async function draw(svg, size, file, clear) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`);
  await page.screenshot({ path: IOS + file, omitBackground: clear });
  await page.close();
}
