/*
 * Builds the page's 'zh' dictionary from the words gathered in pageWords.
 */
import { dictionary } from '../../../i18n/words.ts';
import { pageWords } from './words.ts';

export const words = dictionary(pageWords, 'zh');
