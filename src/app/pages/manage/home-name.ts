import { lengthRules, textLength } from '../../utils/input-rules';

/** What is wrong with the trimmed name of a home, as a text of "errors". */
export function homeNameFault(name: string): string | undefined {
  if (!name) return 'family_name_invalid';
  return textLength(name) > lengthRules.home_name ? 'home_name_length' : undefined;
}
