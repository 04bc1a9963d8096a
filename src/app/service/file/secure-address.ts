import { environment } from '../../../environments/environment';

/** What is installed must not have been changed on its way. Only the simulator may hand it out in plain. */
export const isSecureAddress = (url: string): boolean =>
  url.startsWith('https://') || (!environment.production && url.startsWith('http://'));
