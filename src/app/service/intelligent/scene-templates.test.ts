/*
 * Checks that a template is withheld once a scene bears its name in either language: 'Leave' hides
 * 离家, while 回家 is still offered.
 */
import en from '../../../assets/i18n/en.json';
import zh from '../../../assets/i18n/zh.json';
import { sceneTemplates } from './scene-templates';

const namesIn = ({ scene_template: texts }: typeof en | typeof zh, ...taken: string[]) =>
  sceneTemplates(texts, taken).map(({ name }) => name);

it('offers no scene again that somebody has made from it in another language', () => {
  expect([namesIn(en), namesIn(zh)]).toEqual([
    ['Back', 'Leave'],
    ['回家', '离家'],
  ]);
  expect(namesIn(en, ...namesIn(zh))).toEqual([]);
  expect(namesIn(zh, 'Leave')).toEqual(['回家']);
});
