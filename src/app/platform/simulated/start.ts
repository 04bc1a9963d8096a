import { simulatedPhone } from './phone';

// Runs before Capacitor is loaded, which asks for the platform once, at its own start.
if (SIMULATED_PHONE) {
  const asked = new URLSearchParams(location.search);
  const kind = asked.get('phone') ?? sessionStorage.getItem('phone') ?? 'web';
  sessionStorage.setItem('phone', kind);
  window.CapacitorCustomPlatform = { name: kind === 'android' || kind === 'ios' ? kind : 'web' };
  const phone = simulatedPhone();
  const link = asked.get('link');
  if (link) phone.emit('openUrl', link);
}
