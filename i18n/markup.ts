// What stands in the page itself: the notice for a phone held upright, in Portuguese and once in English, and the one for
// a page that came incomplete. The engine has to know its words in every language.
import type { Words } from './words.ts';

export const markup: Words = {
  'Part of the game did not arrive.': ['Uma parte do jogo não chegou.', 'Una parte del juego no llegó.', 'Часть игры не загрузилась.', '游戏有一部分没有加载到。', '게임의 일부를 불러오지 못했다.'],
  'LOAD AGAIN': ['CARREGAR DE NOVO', 'CARGAR DE NUEVO', 'ЗАГРУЗИТЬ ЗАНОВО', '重新加载', '다시 불러오기'],
  'TURN YOUR PHONE': ['VIRE O CELULAR', 'GIRA EL TELÉFONO', 'ПОВЕРНИ ТЕЛЕФОН', '请横过手机', '휴대폰을 돌려'],
  'Zinko Virez Oviv runs sideways.': [
    'Zinko Virez Oviv roda deitado.',
    'Zinko Virez Oviv se juega en horizontal.',
    'Zinko Virez Oviv играется боком.',
    'Zinko Virez Oviv 需要横屏游玩。',
    'Zinko Virez Oviv는 가로로 즐기는 게임이다.',
  ],
  'Turn your phone sideways.': ['Deite o celular.', 'Pon el teléfono de lado.', 'Положи телефон набок.', '请把手机横过来。', '휴대폰을 가로로 눕혀.'],
  'TURN THE SCREEN': ['GIRAR A TELA', 'GIRAR LA PANTALLA', 'ПОВЕРНУТЬ ЭКРАН', '旋转画面', '화면 돌리기'],
  'PLAY UPRIGHT': ['JOGAR EM PÉ', 'JUGAR EN VERTICAL', 'ИГРАТЬ ВЕРТИКАЛЬНО', '竖屏游玩', '세로로 하기'],
  "Turned it and nothing happened? The wallet's browser locks the screen upright — tap TURN THE SCREEN and the game lies down by itself.": [
    'Girou e não aconteceu nada? O navegador da carteira trava a tela em pé — toque em GIRAR A TELA e o jogo deita sozinho.',
    '¿Lo giraste y no pasó nada? El navegador de la billetera bloquea la pantalla en vertical: toca GIRAR LA PANTALLA y el juego se acuesta solo.',
    'Повернул, а ничего не изменилось? Браузер кошелька держит экран вертикально — нажми ПОВЕРНУТЬ ЭКРАН, и игра ляжет сама.',
    '转了手机却没反应？钱包浏览器锁定了竖屏 — 点“旋转画面”，游戏会自己横过来。',
    '돌렸는데 그대로인가? 지갑 브라우저가 화면을 세로로 잠근다 — 화면 돌리기를 누르면 게임이 스스로 눕는다.',
  ],
};
