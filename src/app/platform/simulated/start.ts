import { simulatedPhone } from './phone';

// A script of its own before the app's, in builds with a simulated phone: Capacitor asks for the
// platform once, when it is loaded.
const asked = new URLSearchParams(location.search);
const kind = asked.get('phone') ?? sessionStorage.getItem('phone') ?? 'web';
sessionStorage.setItem('phone', kind);
window.CapacitorCustomPlatform = { name: kind === 'android' || kind === 'ios' ? kind : 'web' };
const phone = simulatedPhone();
const link = asked.get('link');
if (link) phone.emit('openUrl', link);
