// Wallets and payments: choosing one, signing in, burning.
import type { Words } from '../words.ts';

/**
 * Guides a player through choosing a wallet, connecting it, signing in and burning tokens, and
 * words the failures met on the way. Values run Portuguese, Spanish, Russian, Chinese, Korean
 * under the English key. Several sentences quote the caption of a button that has its own entry in
 * the same table, so the two have to be edited together. Connecting and signing in are described
 * as separate steps: the first asks for no signature, the second does but moves no tokens.
 */
export const walletWords: Words = {
  'CONNECT A WALLET': ['CONECTE UMA CARTEIRA', 'CONECTA UNA BILLETERA', 'ПОДКЛЮЧИ КОШЕЛЁК', '连接一个钱包', '지갑을 연결해'],
  '$MUZZO lives on Solana. MetaMask connects with its Solana account.': [
    '$MUZZO vive na Solana. A MetaMask conecta com a conta Solana dela.',
    '$MUZZO vive en Solana. MetaMask se conecta con su cuenta de Solana.',
    '$MUZZO живёт в сети Solana. MetaMask подключается своим счётом Solana.',
    '$MUZZO 在 Solana 上。MetaMask 用它的 Solana 账户连接。',
    '$MUZZO는 Solana에 있다. MetaMask는 Solana 계정으로 연결된다.',
  ],
  'Phantom opens just to approve. Then come back to this browser: the game stays open right here.': [
    'A Phantom abre só para aprovar. Depois volte a este navegador: o jogo continua aberto aqui.',
    'Phantom se abre solo para aprobar. Luego vuelve a este navegador: el juego sigue abierto aquí.',
    'Phantom откроется только для подтверждения. Потом вернись в этот браузер: игра останется открытой.',
    'Phantom 只为确认而打开。之后回到这个浏览器：游戏一直开着。',
    'Phantom은 승인할 때만 열린다. 그다음 이 브라우저로 돌아오면 게임이 그대로 있다.',
  ],
  'Your wallet app opens just to approve, then you come right back to the game in this browser.': [
    'O app da carteira abre só para aprovar, e você volta direto ao jogo neste navegador.',
    'La app de tu billetera se abre solo para aprobar y vuelves directo al juego en este navegador.',
    'Приложение кошелька откроется только для подтверждения, и ты сразу вернёшься к игре в этом браузере.',
    '钱包应用只为确认而打开，然后你就回到这个浏览器里的游戏。',
    '지갑 앱은 승인할 때만 열리고, 바로 이 브라우저의 게임으로 돌아온다.',
  ],
  'If the approval does not show up here, tap CONTINUE IN CHROME.': [
    'Se a aprovação não aparecer aqui, toque em CONTINUAR NO CHROME.',
    'Si la aprobación no aparece aquí, toca SEGUIR EN CHROME.',
    'Если подтверждение здесь не появится, нажми ПРОДОЛЖИТЬ В CHROME.',
    '如果这里没有出现确认，请点“在 CHROME 中继续”。',
    '여기에 승인이 뜨지 않으면 CHROME에서 계속하기를 눌러.',
  ],
  'On iPhone the browser cannot talk to wallet apps: the game opens inside your wallet app and connects there.': [
    'No iPhone o navegador não fala com os apps de carteira: o jogo abre dentro da sua carteira e conecta lá.',
    'En iPhone el navegador no puede hablar con las apps de billetera: el juego se abre dentro de tu billetera y se conecta allí.',
    'На iPhone браузер не может связаться с кошельком: игра откроется внутри твоего кошелька и подключится там.',
    '在 iPhone 上浏览器无法与钱包应用通信：游戏会在你的钱包应用里打开并连接。',
    'iPhone에서는 브라우저가 지갑 앱과 통하지 않는다. 게임이 지갑 앱 안에서 열리고 거기서 연결된다.',
  ],
  'looking for wallets…': ['procurando carteiras…', 'buscando billeteras…', 'ищем кошельки…', '正在寻找钱包…', '지갑을 찾는 중…'],
  'NO WALLET YET? CREATE ONE FREE': [
    'AINDA SEM CARTEIRA? CRIE UMA GRÁTIS', '¿SIN BILLETERA? CREA UNA GRATIS', 'НЕТ КОШЕЛЬКА? СОЗДАЙ БЕСПЛАТНО', '还没有钱包？免费创建', '지갑이 없어? 무료로 만들기',
  ],
  'Practice race.': ['Corrida de treino.', 'Carrera de práctica.', 'Тренировочный заезд.', '练习赛。', '연습 레이스.'],
  'Connecting only shows your address and your $MUZZO balance. Nothing leaves your wallet and no signature is asked for.': [
    'Conectar só mostra seu endereço e seu saldo de $MUZZO. Nada sai da sua carteira e nenhuma assinatura é pedida.',
    'Conectar solo muestra tu dirección y tu saldo de $MUZZO. Nada sale de tu billetera y no se pide ninguna firma.',
    'Подключение лишь показывает твой адрес и баланс $MUZZO. Ничто не уходит из кошелька, и подпись не нужна.',
    '连接只会显示你的地址和 $MUZZO 余额。钱包里的东西不会动，也不需要签名。',
    '연결하면 주소와 $MUZZO 잔액만 보인다. 지갑에서 나가는 것은 없고 서명도 요구하지 않는다.',
  ],
  'OTHER OPTIONS': ['OUTRAS OPÇÕES', 'OTRAS OPCIONES', 'ДРУГИЕ СПОСОБЫ', '其他方式', '다른 방법'],
  'CONNECT WITH PHANTOM': ['CONECTAR COM PHANTOM', 'CONECTAR CON PHANTOM', 'ПОДКЛЮЧИТЬ PHANTOM', '用 PHANTOM 连接', 'PHANTOM으로 연결'],
  'PLAY INSIDE': ['JOGAR DENTRO DA', 'JUGAR DENTRO DE', 'ИГРАТЬ В', '在里面玩：', '안에서 하기:'],
  'CONTINUE IN CHROME': ['CONTINUAR NO CHROME', 'SEGUIR EN CHROME', 'ПРОДОЛЖИТЬ В CHROME', '在 CHROME 中继续', 'CHROME에서 계속하기'],
  'OTHER WALLET APP (MWA)': ['OUTRO APP DE CARTEIRA (MWA)', 'OTRA APP DE BILLETERA (MWA)', 'ДРУГОЙ КОШЕЛЁК (MWA)', '其他钱包应用 (MWA)', '다른 지갑 앱 (MWA)'],
  'CONNECT WITH WALLET APP': ['CONECTAR COM O APP', 'CONECTAR CON LA APP', 'ПОДКЛЮЧИТЬ ПРИЛОЖЕНИЕ', '用钱包应用连接', '지갑 앱으로 연결'],
  'DETECTED': ['DETECTADA', 'DETECTADA', 'НАЙДЕН', '已检测到', '감지됨'],
  'INSTALL': ['INSTALAR', 'INSTALAR', 'УСТАНОВИТЬ', '安装', '설치'],

  'Connection cancelled.': ['Conexão cancelada.', 'Conexión cancelada.', 'Подключение отменено.', '连接已取消。', '연결이 취소됐다.'],
  'Allow "local network access" for this site in the browser settings, then try again.': [
    'Permita "acesso à rede local" para este site nas configurações do navegador e tente de novo.',
    'Permite "acceso a la red local" para este sitio en los ajustes del navegador e inténtalo de nuevo.',
    'Разреши этому сайту "доступ к локальной сети" в настройках браузера и попробуй снова.',
    '在浏览器设置中允许此网站"访问本地网络"，然后重试。',
    '브라우저 설정에서 이 사이트의 "로컬 네트워크 접근"을 허용하고 다시 해봐.',
  ],
  'No wallet app found on this phone. Install Phantom and try again.': [
    'Nenhum app de carteira neste celular. Instale a Phantom e tente de novo.',
    'No hay ninguna app de billetera en este teléfono. Instala Phantom e inténtalo de nuevo.',
    'На этом телефоне нет кошелька. Установи Phantom и попробуй снова.',
    '这部手机上没有钱包应用。请安装 Phantom 后重试。',
    '이 휴대폰에 지갑 앱이 없다. Phantom을 설치하고 다시 해봐.',
  ],
  'Tap CONTINUE IN CHROME.': ['Toque em CONTINUAR NO CHROME.', 'Toca SEGUIR EN CHROME.', 'Нажми ПРОДОЛЖИТЬ В CHROME.', '请点“在 CHROME 中继续”。', 'CHROME에서 계속하기를 눌러.'],
  'The wallet app did not answer.': ['O app da carteira não respondeu.', 'La app de la billetera no respondió.', 'Приложение кошелька не ответило.', '钱包应用没有回应。', '지갑 앱이 응답하지 않았다.'],
  'Try again, or tap PLAY INSIDE PHANTOM.': [
    'Tente de novo ou toque em JOGAR DENTRO DA PHANTOM.', 'Inténtalo de nuevo o toca JUGAR DENTRO DE PHANTOM.', 'Попробуй снова или нажми ИГРАТЬ В PHANTOM.', '请重试，或点“在里面玩：PHANTOM”。', '다시 해보거나 안에서 하기: PHANTOM을 눌러.',
  ],
  'Wallet disconnected. Tap CONNECT WALLET.': [
    'Carteira desconectada. Toque em CONECTAR CARTEIRA.', 'Billetera desconectada. Toca CONECTAR BILLETERA.', 'Кошелёк отключён. Нажми ПОДКЛЮЧИТЬ КОШЕЛЁК.', '钱包已断开。请点“连接钱包”。', '지갑 연결이 끊겼다. 지갑 연결을 눌러.',
  ],
  '{name} CONNECTED': ['{name} CONECTADA', '{name} CONECTADA', '{name} ПОДКЛЮЧЁН', '{name} 已连接', '{name} 연결됨'],
  'WALLET CONNECTED': ['CARTEIRA CONECTADA', 'BILLETERA CONECTADA', 'КОШЕЛЁК ПОДКЛЮЧЁН', '钱包已连接', '지갑 연결됨'],

  'COIN': ['MOEDA', 'MONEDA', 'МОНЕТА', '金币', '코인'],
  '+50 coins for your garage.': ['+50 moedas para a sua garagem.', '+50 monedas para tu garaje.', '+50 монет для твоего гаража.', '为你的车库 +50 金币。', '차고에 쓸 코인 +50.'],

  'sign in with your wallet — the signature moves no tokens': [
    'entre com sua carteira — a assinatura não move tokens',
    'entra con tu billetera — la firma no mueve tokens',
    'войди через кошелёк — подпись не тратит токены',
    '用钱包登录 — 签名不会动用代币',
    '지갑으로 로그인해 — 서명은 토큰을 옮기지 않는다',
  ],
  'approve the transaction in your browser': [
    'aprove a transação no seu navegador', 'aprueba la transacción en tu navegador', 'подтверди транзакцию в браузере', '请在浏览器中确认交易', '브라우저에서 거래를 승인해',
  ],
  'approve the burn in your wallet': ['aprove a queima na sua carteira', 'aprueba la quema en tu billetera', 'подтверди сжигание в кошельке', '请在钱包中确认销毁', '지갑에서 소각을 승인해'],
  'burning… this takes a few seconds': ['queimando… leva alguns segundos', 'quemando… tarda unos segundos', 'сжигаем… это займёт несколько секунд', '正在销毁…需要几秒钟', '소각 중… 몇 초 걸린다'],
  'burned forever': ['queimados para sempre', 'quemados para siempre', 'сожжено навсегда', '已永久销毁', '영원히 소각됨'],
  'the burn did not go through': ['a queima não foi concluída', 'la quema no se completó', 'сжигание не прошло', '销毁没有成功', '소각이 되지 않았다'],
  'the server asked for a different amount; nothing was burned': [
    'o servidor pediu outro valor; nada foi queimado',
    'el servidor pidió otra cantidad; no se quemó nada',
    'сервер запросил другую сумму; ничего не сожжено',
    '服务器要求的金额不同；没有销毁任何东西',
    '서버가 다른 금액을 요구했다. 아무것도 소각되지 않았다',
  ],
  'The server did not answer. Try again in a moment.': [
    'O servidor não respondeu. Tente de novo em instantes.',
    'El servidor no respondió. Inténtalo de nuevo en un momento.',
    'Сервер не ответил. Попробуй ещё раз чуть позже.',
    '服务器没有回应。请稍后再试。',
    '서버가 응답하지 않았다. 잠시 후 다시 해봐.',
  ],
};
