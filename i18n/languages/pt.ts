import { allWords } from '../all-words.ts';
import { dictionary } from '../words.ts';

export const words = dictionary(allWords, 'pt');
