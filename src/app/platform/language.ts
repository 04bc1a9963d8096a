import { simulatedPhone } from './simulated/phone';

/** The language that the phone itself speaks, such as "zh-CN". Web views follow it. */
export const phoneLanguage = (): string =>
  SIMULATED_PHONE ? simulatedPhone().state.language : navigator.language;
