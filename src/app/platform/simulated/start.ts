import { simulatedPhone } from './phone';

// A script of its own before the app's, in builds with a simulated phone: Capacitor asks for the
// platform once, when it is loaded.
const phone = simulatedPhone();
window.CapacitorCustomPlatform = phone.platform;
// A browser has no safe area: an iPhone's is simulated where the toolkit looks first.
if (phone.kind === 'ios') {
  const notch = `${phone.state.statusBarHeight}px`;
  const area = new CSSStyleSheet();
  area.replaceSync(`
    :root { --safe-area-inset-top: ${notch}; }
    @media (orientation: landscape) and (max-height: 480px) {
      :root {
        --safe-area-inset-top: 0px;
        --safe-area-inset-left: ${notch};
        --safe-area-inset-right: ${notch};
      }
    }
  `);
  document.adoptedStyleSheets.push(area);
}
// What the user opened the app with: a link, or the own fields of a notification.
const opened = new URLSearchParams(location.search);
const link = opened.get('link');
const notice = opened.get('notice');
if (link) phone.emit('openUrl', link);
if (notice) phone.emit('openPush', { customContent: JSON.parse(notice) as unknown });
