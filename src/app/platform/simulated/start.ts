import { simulatedPhone } from './phone';

// A script of its own before the app's, in builds with a simulated phone: Capacitor asks for the
// platform once, when it is loaded.
const phone = simulatedPhone();
window.CapacitorCustomPlatform = phone.platform;
const link = new URLSearchParams(location.search).get('link');
if (link) phone.emit('openUrl', link);
