/*
 * Reads the first number in each limit's error text, in English and Chinese, and compares it with
 * the constant, so neither can be changed without the other.
 */
import en from '../../../assets/i18n/en.json';
import zh from '../../../assets/i18n/zh.json';
import * as catalogue from './catalogue';

it.each([
  ['scene_max_num', catalogue.sceneMaxNumber],
  ['automation_max_num', catalogue.autoMaxNumber],
  ['linkage_max_num', catalogue.linkageMaxNumber],
  ['light_group_max_num', catalogue.lightGroupMaxNumber],
  ['timer_max_num', catalogue.timerMaxNumber],
] as const)('%s tells the limit that holds, %i', (text, limit) => {
  for (const { errors } of [en, zh]) expect(errors[text].match(/\d+/)?.[0]).toBe(String(limit));
});
