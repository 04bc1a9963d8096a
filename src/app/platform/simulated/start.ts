import { SimulatedPhone } from './phone';

// Runs before Capacitor is loaded, which asks for the platform once, at its own start.
if (SIMULATED_PHONE) {
  const asked = new URLSearchParams(location.search).get('phone');
  if (asked) sessionStorage.setItem('phone', asked);
  const kind = sessionStorage.getItem('phone');
  if (kind === 'android' || kind === 'ios') {
    window.CapacitorCustomPlatform = { name: kind };
    window.phone = new SimulatedPhone(kind);
  } else {
    window.phone = new SimulatedPhone('web');
  }
}
