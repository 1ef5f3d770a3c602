// What the return page says. It has no game around it, so it brings its own words; `{n}` is a browser.

interface Words {
  /**
   * The heading after a yes; `err` is its counterpart after a refusal.
   */
  ok: string;
  err: string;
  /**
   * For a page in the same browser as the waiting game, whose tab is about to come to the front.
   */
  same: string;
  /**
   * For when that tab doesn't come by itself and the player has to look for it.
   */
  tab: string;
  /**
   * For a game in another browser that can't be named, so it has no `{n}`.
   */
  other: string;
  /**
   * Speaks of a button below it, so the two have to be shown together; `back` is that button's
   * label.
   */
  to: string;
  cancel: string;
  /**
   * `{n}` stands where the grammar wants it: last in English, first in Korean. A translation that
   * drops it loses the browser's name.
   */
  back: string;
}

/**
 * By two-letter language code. No text is optional, so a new language compiles only with all of
 * them. A code that is not here gives undefined at run time, so a lookup needs a fallback.
 */
export const WORDS: Record<string, Words> = {
  en: {
    ok: 'Approved',
    err: 'Cancelled',
    same: 'Back to the game…',
    tab: 'Open your browser tabs and go back to the game tab.',
    other: 'Go back to the browser where the game is open. It continues there.',
    to: 'The game is open in {n}. Tap below to go back to it.',
    cancel: 'Nothing was approved. Go back to the game.',
    back: 'BACK TO {n}',
  },
  pt: {
    ok: 'Aprovado',
    err: 'Cancelado',
    same: 'Voltando ao jogo…',
    tab: 'Abra as abas do navegador e volte para a aba do jogo.',
    other: 'Volte para o navegador onde o jogo está aberto. Ele continua lá.',
    to: 'O jogo está aberto no {n}. Toque abaixo para voltar para ele.',
    cancel: 'Nada foi aprovado. Volte para o jogo.',
    back: 'VOLTAR PARA O {n}',
  },
  es: {
    ok: 'Aprobado',
    err: 'Cancelado',
    same: 'Volviendo al juego…',
    tab: 'Abre las pestañas del navegador y vuelve a la del juego.',
    other: 'Vuelve al navegador donde está abierto el juego. Continúa allí.',
    to: 'El juego está abierto en {n}. Toca abajo para volver.',
    cancel: 'No se aprobó nada. Vuelve al juego.',
    back: 'VOLVER A {n}',
  },
  ru: {
    ok: 'Подтверждено',
    err: 'Отменено',
    same: 'Возвращаемся в игру…',
    tab: 'Откройте вкладки браузера и вернитесь на вкладку игры.',
    other: 'Вернитесь в браузер, где открыта игра. Она продолжится там.',
    to: 'Игра открыта в {n}. Нажмите ниже, чтобы вернуться.',
    cancel: 'Ничего не подтверждено. Вернитесь в игру.',
    back: 'НАЗАД В {n}',
  },
  zh: {
    ok: '已批准',
    err: '已取消',
    same: '正在返回游戏…',
    tab: '请打开浏览器标签页，回到游戏标签页。',
    other: '请回到打开游戏的浏览器，游戏会在那里继续。',
    to: '游戏在 {n} 中打开。点击下方返回。',
    cancel: '没有批准任何内容。请回到游戏。',
    back: '返回 {n}',
  },
  ko: {
    ok: '승인됨',
    err: '취소됨',
    same: '게임으로 돌아가는 중…',
    tab: '브라우저 탭을 열어 게임 탭으로 돌아가세요.',
    other: '게임이 열려 있는 브라우저로 돌아가세요. 거기서 계속됩니다.',
    to: '게임은 {n}에서 열려 있습니다. 아래를 눌러 돌아가세요.',
    cancel: '승인된 것이 없습니다. 게임으로 돌아가세요.',
    back: '{n}(으)로 돌아가기',
  },
};
