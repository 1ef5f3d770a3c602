// Wallets that live in apps of their own: Phantom beside a phone's browser, and the desktop app's panel.
import type { Words } from '../words.ts';

/**
 * Holds the wallet texts as two tables, one for the way through Phantom and one for the desktop
 * panel, which are joined at the end into the single export. The key of a row is the English text
 * itself, and the row gives Portuguese, Spanish, Russian, Chinese and Korean in that order, so a
 * swapped pair would put one language in another's place. Keys count character by character:
 * 'Waiting for Phantom…' has the single ellipsis sign, and three dots would make a different key.
 * Where a sentence quotes CONNECT WALLET, each language quotes its own wording, such as CONECTAR
 * CARTEIRA, which has to stay equal to the button's.
 */
const phantom: Words = {
  'APPROVE IN PHANTOM': ['APROVE NA PHANTOM', 'APRUEBA EN PHANTOM', 'ПОДТВЕРДИ В PHANTOM', '在 PHANTOM 中确认', 'PHANTOM에서 승인해'],
  'ALREADY CONNECTED · SIGN IN': ['JÁ CONECTADA · ENTRE', 'YA CONECTADA · ENTRA', 'УЖЕ ПОДКЛЮЧЁН · ВОЙДИ', '已连接 · 请登录', '연결 완료 · 로그인'],
  'Connect your wallet to the game': ['Conecte sua carteira ao jogo', 'Conecta tu billetera al juego', 'Подключи кошелёк к игре', '把钱包连接到游戏', '지갑을 게임에 연결해'],
  'Sign in to the game (free, moves nothing)': [
    'Entre no jogo (grátis, não move nada)', 'Entra al juego (gratis, no mueve nada)', 'Войди в игру (бесплатно, ничего не списывается)', '登录游戏（免费，不动用任何资产）', '게임에 로그인 (무료, 아무것도 옮기지 않는다)',
  ],
  'Approve the transaction': ['Aprove a transação', 'Aprueba la transacción', 'Подтверди транзакцию', '确认这笔交易', '거래를 승인해'],
  'Phantom opens on this phone.': ['A Phantom abre neste celular.', 'Phantom se abre en este teléfono.', 'Phantom откроется на этом телефоне.', 'Phantom 会在这部手机上打开。', '이 휴대폰에서 Phantom이 열린다.'],
  'Check and approve there.': ['Confira e aprove lá.', 'Revisa y aprueba allí.', 'Проверь и подтверди там.', '在那里核对并确认。', '거기서 확인하고 승인해.'],
  'Come back to this browser: the game continues right here.': [
    'Volte a este navegador: o jogo continua aqui mesmo.', 'Vuelve a este navegador: el juego sigue aquí mismo.', 'Вернись в этот браузер: игра продолжится здесь.', '回到这个浏览器：游戏就在这里继续。', '이 브라우저로 돌아오면 게임이 바로 이어진다.',
  ],
  'OPEN PHANTOM': ['ABRIR A PHANTOM', 'ABRIR PHANTOM', 'ОТКРЫТЬ PHANTOM', '打开 PHANTOM', 'PHANTOM 열기'],
  'OPEN PHANTOM AGAIN': ['ABRIR A PHANTOM DE NOVO', 'ABRIR PHANTOM OTRA VEZ', 'ОТКРЫТЬ PHANTOM ЕЩЁ РАЗ', '再次打开 PHANTOM', 'PHANTOM 다시 열기'],
  'REQUEST NOT SHOWING? TRY ANOTHER WAY': [
    'NÃO APARECEU? TENTE DE OUTRO JEITO', '¿NO APARECE? PRUEBA DE OTRA FORMA', 'ЗАПРОСА НЕ ВИДНО? ПОПРОБУЙ ИНАЧЕ', '没看到请求？换个方式', '요청이 안 보여? 다른 방법으로',
  ],
  'Waiting for Phantom…': ['Esperando a Phantom…', 'Esperando a Phantom…', 'Ждём Phantom…', '正在等待 Phantom…', 'Phantom을 기다리는 중…'],

  'Could not load the wallet module. Check your connection and try again.': [
    'Não deu para carregar o módulo da carteira. Confira sua conexão e tente de novo.',
    'No se pudo cargar el módulo de la billetera. Revisa tu conexión e inténtalo de nuevo.',
    'Не удалось загрузить модуль кошелька. Проверь соединение и попробуй снова.',
    '无法加载钱包模块。请检查网络后重试。',
    '지갑 모듈을 불러오지 못했다. 연결을 확인하고 다시 해봐.',
  ],
  'Cancelled in Phantom.': ['Cancelado na Phantom.', 'Cancelado en Phantom.', 'Отменено в Phantom.', '已在 Phantom 中取消。', 'Phantom에서 취소됐다.'],
  'Phantom did not answer in time. Try again.': [
    'A Phantom não respondeu a tempo. Tente de novo.', 'Phantom no respondió a tiempo. Inténtalo de nuevo.', 'Phantom не ответил вовремя. Попробуй снова.', 'Phantom 没有及时回应。请重试。', 'Phantom이 제때 응답하지 않았다. 다시 해봐.',
  ],
  'Phantom sent an incomplete answer. Try again.': [
    'A Phantom enviou uma resposta incompleta. Tente de novo.', 'Phantom envió una respuesta incompleta. Inténtalo de nuevo.', 'Phantom прислал неполный ответ. Попробуй снова.', 'Phantom 的回应不完整。请重试。', 'Phantom의 응답이 온전하지 않다. 다시 해봐.',
  ],
  'Phantom sent an answer that does not match. Connect again.': [
    'A Phantom enviou uma resposta que não confere. Conecte de novo.', 'Phantom envió una respuesta que no coincide. Conéctate otra vez.', 'Ответ Phantom не подходит. Подключись заново.', 'Phantom 的回应不匹配。请重新连接。', 'Phantom의 응답이 맞지 않는다. 다시 연결해.',
  ],
  'Phantom disconnected this site. Tap CONNECT WALLET again.': [
    'A Phantom desconectou este site. Toque em CONECTAR CARTEIRA de novo.', 'Phantom desconectó este sitio. Toca CONECTAR BILLETERA otra vez.', 'Phantom отключил этот сайт. Снова нажми ПОДКЛЮЧИТЬ КОШЕЛЁК.', 'Phantom 已断开此网站。请再次点“连接钱包”。', 'Phantom이 이 사이트의 연결을 끊었다. 지갑 연결을 다시 눌러.',
  ],
  'The Phantom account changed. Tap CONNECT WALLET again.': [
    'A conta da Phantom mudou. Toque em CONECTAR CARTEIRA de novo.', 'La cuenta de Phantom cambió. Toca CONECTAR BILLETERA otra vez.', 'Счёт в Phantom сменился. Снова нажми ПОДКЛЮЧИТЬ КОШЕЛЁК.', 'Phantom 账户已更换。请再次点“连接钱包”。', 'Phantom 계정이 바뀌었다. 지갑 연결을 다시 눌러.',
  ],
  'Phantom renewed the connection. Approve once more.': [
    'A Phantom renovou a conexão. Aprove mais uma vez.', 'Phantom renovó la conexión. Aprueba una vez más.', 'Phantom обновил соединение. Подтверди ещё раз.', 'Phantom 更新了连接。请再确认一次。', 'Phantom이 연결을 갱신했다. 한 번만 더 승인해.',
  ],
  'Phantom signed something else; nothing was sent': [
    'a Phantom assinou outra coisa; nada foi enviado', 'Phantom firmó otra cosa; no se envió nada', 'Phantom подписал не то; ничего не отправлено', 'Phantom 签署了别的内容；没有发送任何东西', 'Phantom이 다른 것에 서명했다. 아무것도 보내지 않았다',
  ],
};

/**
 * Several rows are pieces of a sentence, so their open ends matter. 'CONNECT WALLET opens your
 * browser at' stops before the place it names, and the Korean is turned round to end in a colon so
 * that something can still follow. The text ending in 'is yours —' keeps its dash in all five
 * languages, since 'it moves no tokens' reads as its second half. 'updated' becomes 'atualizado
 * às' and 'actualizado a las', which only make sense before a time of day. Rows equal to the
 * English, such as 'slot' in Portuguese and Spanish, are still written out, because leaving a
 * column out would shift the later languages.
 */
const desktop: Words = {
  'CONNECTING…': ['CONECTANDO…', 'CONECTANDO…', 'ПОДКЛЮЧАЕМ…', '连接中…', '연결 중…'],
  'WAITING FOR WALLET': ['ESPERANDO A CARTEIRA', 'ESPERANDO LA BILLETERA', 'ЖДЁМ КОШЕЛЁК', '等待钱包', '지갑 대기 중'],
  'WAITING FOR SIGNATURE': ['ESPERANDO A ASSINATURA', 'ESPERANDO LA FIRMA', 'ЖДЁМ ПОДПИСЬ', '等待签名', '서명 대기 중'],
  'VERIFYING': ['VERIFICANDO', 'VERIFICANDO', 'ПРОВЕРЯЕМ', '验证中', '확인 중'],
  'UPDATING BALANCE': ['ATUALIZANDO SALDO', 'ACTUALIZANDO SALDO', 'ОБНОВЛЯЕМ БАЛАНС', '正在更新余额', '잔액 갱신 중'],
  'ERROR': ['ERRO', 'ERROR', 'ОШИБКА', '出错', '오류'],
  'SESSION EXPIRED': ['SESSÃO EXPIRADA', 'SESIÓN VENCIDA', 'СЕАНС ИСТЁК', '会话已过期', '세션 만료'],
  'Connect your Solana wallet (Phantom, MetaMask, Solflare, Backpack…) to see your $MUZZO balance.': [
    'Conecte sua carteira Solana (Phantom, MetaMask, Solflare, Backpack…) para ver seu saldo de $MUZZO.',
    'Conecta tu billetera de Solana (Phantom, MetaMask, Solflare, Backpack…) para ver tu saldo de $MUZZO.',
    'Подключи кошелёк Solana (Phantom, MetaMask, Solflare, Backpack…), чтобы видеть баланс $MUZZO.',
    '连接你的 Solana 钱包（Phantom、MetaMask、Solflare、Backpack…），即可查看 $MUZZO 余额。',
    'Solana 지갑(Phantom, MetaMask, Solflare, Backpack…)을 연결하면 $MUZZO 잔액이 보인다.',
  ],
  'Contacting the Zinko wallet service…': [
    'Chamando o serviço de carteira da Zinko…', 'Contactando el servicio de billetera de Zinko…', 'Связываемся со службой кошелька Zinko…', '正在联系 Zinko 钱包服务…', 'Zinko 지갑 서비스에 연결하는 중…',
  ],
  'Finish in your browser: choose your wallet and approve the sign-in message. The game will come back on its own.': [
    'Termine no navegador: escolha sua carteira e aprove a mensagem de entrada. O jogo volta sozinho.',
    'Termina en tu navegador: elige tu billetera y aprueba el mensaje de acceso. El juego volverá solo.',
    'Закончи в браузере: выбери кошелёк и подтверди вход. Игра вернётся сама.',
    '请在浏览器中完成：选择钱包并确认登录消息。游戏会自己回来。',
    '브라우저에서 마무리해. 지갑을 고르고 로그인 메시지를 승인하면 게임이 알아서 돌아온다.',
  ],
  'Signature received. Confirming with the Zinko server…': [
    'Assinatura recebida. Confirmando com o servidor da Zinko…', 'Firma recibida. Confirmando con el servidor de Zinko…', 'Подпись получена. Сверяем с сервером Zinko…', '已收到签名。正在与 Zinko 服务器确认…', '서명을 받았다. Zinko 서버와 확인하는 중…',
  ],
  'Balance not updated:': ['Saldo não atualizado:', 'Saldo sin actualizar:', 'Баланс не обновлён:', '余额未更新：', '잔액을 갱신하지 못했다:'],
  'DEVELOPMENT MODE — NOT MAINNET PRODUCTION': [
    'MODO DE DESENVOLVIMENTO — NÃO É A MAINNET', 'MODO DE DESARROLLO — NO ES LA MAINNET', 'РЕЖИМ РАЗРАБОТКИ — НЕ ОСНОВНАЯ СЕТЬ', '开发模式 — 非主网正式环境', '개발 모드 — 메인넷 정식판 아님',
  ],
  '$MUZZO BALANCE': ['SALDO DE $MUZZO', 'SALDO DE $MUZZO', 'БАЛАНС $MUZZO', '$MUZZO 余额', '$MUZZO 잔액'],
  'Solana mainnet': ['Solana mainnet', 'Solana mainnet', 'Основная сеть Solana', 'Solana 主网', 'Solana 메인넷'],
  'slot': ['slot', 'slot', 'слот', '区块槽', '슬롯'],
  'updated': ['atualizado às', 'actualizado a las', 'обновлено в', '更新于', '갱신'],
  'OPEN BROWSER AGAIN': ['ABRIR O NAVEGADOR DE NOVO', 'ABRIR EL NAVEGADOR OTRA VEZ', 'ОТКРЫТЬ БРАУЗЕР ЕЩЁ РАЗ', '再次打开浏览器', '브라우저 다시 열기'],
  'REFRESH': ['ATUALIZAR', 'ACTUALIZAR', 'ОБНОВИТЬ', '刷新', '새로고침'],
  'CONNECT WALLET opens your browser at': [
    'CONECTAR CARTEIRA abre seu navegador em', 'CONECTAR BILLETERA abre tu navegador en', 'ПОДКЛЮЧИТЬ КОШЕЛЁК откроет браузер на странице', '“连接钱包”会在浏览器中打开', '지갑 연결을 누르면 브라우저에서 열리는 곳:',
  ],
  'Your wallet signs a message that proves the wallet is yours —': [
    'Sua carteira assina uma mensagem que prova que ela é sua —', 'Tu billetera firma un mensaje que prueba que es tuya —', 'Кошелёк подпишет сообщение, что он твой, —', '你的钱包会签署一条消息，证明它属于你 —', '지갑은 네 것임을 증명하는 메시지에 서명한다 —',
  ],
  'it moves no tokens': ['isso não move tokens', 'no mueve tokens', 'токены не тратятся', '不会动用任何代币', '토큰은 옮기지 않는다'],
  'The game never asks for your seed phrase or private key; anyone who does is a scammer.': [
    'O jogo nunca pede sua frase secreta nem sua chave privada; quem pede é golpista.',
    'El juego nunca pide tu frase semilla ni tu clave privada; quien lo haga es un estafador.',
    'Игра никогда не спрашивает сид-фразу или приватный ключ; кто спрашивает — мошенник.',
    '游戏绝不会索要你的助记词或私钥；索要的人都是骗子。',
    '게임은 시드 문구나 개인 키를 절대 묻지 않는다. 묻는 사람은 사기꾼이다.',
  ],
};

/**
 * The two tables share no key today, so their order has no effect; if one were added to both, the
 * row of `desktop` would win. In the full table this object comes after `walletWords` and before
 * `accountWords`, so its rows replace equal keys from the former and give way to the latter. A key
 * carries no context: short ones such as 'ERROR', 'REFRESH' or 'updated' hold one translation for
 * the whole game, not just for the wallet, so rewording one here for the panel can change it on
 * other screens too. Rewording the English means changing the key together with the code that
 * shows it.
 */
export const appWallets: Words = { ...phantom, ...desktop };
