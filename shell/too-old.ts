// Asks whether this browser knows what the game is built on, before anything of the game runs.
import type { Words } from '../i18n/languages.ts';

const knows = (rule: string): boolean => 'CSS' in window && CSS.supports(rule);

if (!knows('selector(:has(a))') || !knows('container-type: size') || !('hasOwn' in Object)) {
  // What would only half work is neither loaded nor pressed.
  window.stop();
  document.body.textContent = '';
  void tell();
}

async function tell(): Promise<void> {
  const words = await wordsOf(navigator.language.slice(0, 2).toLowerCase()).catch(() => null);
  const notice = document.body.appendChild(document.createElement('main'));
  notice.id = 'outdated';
  notice.appendChild(new Image()).src = 'assets/ui/logo.svg';
  for (const text of ['This browser is too old for the game.', 'It runs in Chrome and Edge 109, Firefox 121, Safari 16 (iOS 16) and all newer ones.']) {
    notice.appendChild(document.createElement('p')).textContent = (words && words[text]) || text;
  }
}

async function wordsOf(language: string): Promise<Words['outdated']> {
  const file = (await import(`../i18n/languages/${language}.ts`, { with: { parts: 'outdated' } })) as { words: Words };
  return file.words.outdated;
}
