// Sharing a race: what the card says, what players post, and the bonus for it. Posts speak in the player's own voice.
import type { Words } from '../words.ts';

/**
 * Holds the words for sharing a race and claiming the bonus for it, in the order Portuguese,
 * Spanish, Russian, Chinese, Korean. Two voices live side by side: the first four entries are
 * posts in which the player speaks as I, while the rest is the game speaking to the player on
 * buttons, hints and answers. The claim texts trace a path from sharing, through pasting the
 * post's link and having it checked, to a confirmation or a reason for refusal. {pista}, {n} and
 * {code} are filled in by name, so they stay untranslated in all five slots.
 */
export const shareWords: Words = {
  '🏆 I just won on {pista} — Zinko Virez Oviv! Think you can beat me? Race with my link:': [
    '🏆 Acabei de vencer em {pista} — Zinko Virez Oviv! Acha que me ganha? Corra pelo meu link:',
    '🏆 Acabo de ganar en {pista} — ¡Zinko Virez Oviv! ¿Crees que puedes conmigo? Corre con mi enlace:',
    '🏆 Я только что победил: {pista} — Zinko Virez Oviv! Думаешь, обгонишь? Гоняй по моей ссылке:',
    '🏆 我刚刚在 {pista} 夺冠 — Zinko Virez Oviv！觉得能赢我？用我的链接来比一场：',
    '🏆 방금 {pista}에서 우승했다 — Zinko Virez Oviv! 날 이길 수 있겠어? 내 링크로 달려봐:',
  ],
  '🏁 P{n} on {pista} — Zinko Virez Oviv. Come race me:': [
    '🏁 P{n} em {pista} — Zinko Virez Oviv. Vem correr comigo:',
    '🏁 P{n} en {pista} — Zinko Virez Oviv. Ven a correr contra mí:',
    '🏁 P{n}, {pista} — Zinko Virez Oviv. Погнали со мной:',
    '🏁 {pista} 第 {n} 名 — Zinko Virez Oviv。来跟我比一场：',
    '🏁 {pista} P{n} — Zinko Virez Oviv. 나랑 한판 달리자:',
  ],
  '🏁 Zinko Virez Oviv — {pista}. Come race me:': [
    '🏁 Zinko Virez Oviv — {pista}. Vem correr comigo:',
    '🏁 Zinko Virez Oviv — {pista}. Ven a correr contra mí:',
    '🏁 Zinko Virez Oviv — {pista}. Погнали со мной:',
    '🏁 Zinko Virez Oviv — {pista}。来跟我比一场：',
    '🏁 Zinko Virez Oviv — {pista}. 나랑 한판 달리자:',
  ],
  "I'm racing on Zinko Virez Oviv 🏁 kart combat on Solana with $MUZZO. Create your driver with my link:": [
    'Estou correndo no Zinko Virez Oviv 🏁 combate de kart na Solana com $MUZZO. Crie seu piloto pelo meu link:',
    'Estoy corriendo en Zinko Virez Oviv 🏁 combate de karts en Solana con $MUZZO. Crea tu piloto con mi enlace:',
    'Я гоняю в Zinko Virez Oviv 🏁 боевой картинг на Solana с $MUZZO. Создай пилота по моей ссылке:',
    '我在 Zinko Virez Oviv 赛车 🏁 Solana 上的卡丁车大战，用 $MUZZO 开跑。用我的链接创建你的车手：',
    '나는 Zinko Virez Oviv에서 달린다 🏁 $MUZZO로 즐기는 Solana 카트 배틀. 내 링크로 드라이버를 만들어봐:',
  ],

  'RACE WITH MY LINK': ['CORRA PELO MEU LINK', 'CORRE CON MI ENLACE', 'ГОНЯЙ ПО МОЕЙ ССЫЛКЕ', '用我的链接来比赛', '내 링크로 달려라'],
  'SHARE YOUR RACE': ['COMPARTILHE SUA CORRIDA', 'COMPARTE TU CARRERA', 'ПОДЕЛИСЬ ГОНКОЙ', '分享你的比赛', '레이스 공유'],
  'DOWNLOAD IMAGE': ['BAIXAR IMAGEM', 'DESCARGAR', 'СКАЧАТЬ', '下载图片', '이미지 저장'],
  'COPIED — PASTE IT': ['COPIADO — É SÓ COLAR', 'COPIADO — PÉGALO', 'СКОПИРОВАНО — ВСТАВЬ', '已复制 — 去粘贴吧', '복사됨 — 붙여넣어'],
  'IMAGE COPIED — PASTE IT (Ctrl+V)': [
    'IMAGEM COPIADA — É SÓ COLAR (Ctrl+V)', 'IMAGEN COPIADA — PÉGALA (Ctrl+V)', 'КАРТИНКА СКОПИРОВАНА — ВСТАВЬ (Ctrl+V)', '图片已复制 — 去粘贴吧 (Ctrl+V)', '이미지 복사됨 — 붙여넣어 (Ctrl+V)',
  ],
  'Download the image and attach it to your post. Everyone who creates a profile through your link and completes a $MUZZO race earns you 10,000 $MUZZO.': [
    'Baixe a imagem e anexe ao seu post. Cada pessoa que cria um perfil pelo seu link e completa uma corrida de $MUZZO rende a você 10.000 $MUZZO.',
    'Descarga la imagen y adjúntala a tu publicación. Cada persona que crea un perfil con tu enlace y completa una carrera de $MUZZO te da 10.000 $MUZZO.',
    'Скачай картинку и прикрепи к посту. За каждого, кто создаст профиль по твоей ссылке и закончит гонку за $MUZZO, ты получишь 10 000 $MUZZO.',
    '下载图片并附在你的帖子里。每有一人通过你的链接创建资料并完成一场 $MUZZO 比赛，你就获得 10,000 $MUZZO。',
    '이미지를 저장해서 게시물에 붙여. 네 링크로 프로필을 만들고 $MUZZO 레이스를 마치는 사람마다 10,000 $MUZZO가 들어온다.',
  ],
  'The image could not be generated here, but your link still works.': [
    'Não deu para gerar a imagem aqui, mas seu link funciona do mesmo jeito.', 'No se pudo generar la imagen aquí, pero tu enlace funciona igual.', 'Картинка здесь не получилась, но ссылка работает.', '这里无法生成图片，但你的链接依然有效。', '여기서는 이미지를 만들 수 없지만 링크는 그대로 된다.',
  ],

  'CLAIM': ['RESGATAR', 'RECLAMAR', 'ЗАБРАТЬ', '领取', '받기'],
  'Share your race below, then paste your post link here to claim': [
    'Compartilhe sua corrida abaixo e cole aqui o link do post para resgatar', 'Comparte tu carrera abajo y pega aquí el enlace de tu publicación para reclamar', 'Поделись гонкой ниже и вставь сюда ссылку на пост, чтобы забрать', '在下方分享你的比赛，然后把帖子链接粘贴到这里，即可领取', '아래에서 레이스를 공유하고 게시물 링크를 여기 붙여넣으면 받는다:',
  ],
  'Paste your post link (X or Telegram)': ['Cole o link do seu post (X ou Telegram)', 'Pega el enlace de tu publicación (X o Telegram)', 'Вставь ссылку на пост (X или Telegram)', '粘贴你的帖子链接（X 或 Telegram）', '게시물 링크 붙여넣기 (X 또는 Telegram)'],
  'PASTE': ['COLAR', 'PEGAR', 'ВСТАВИТЬ', '粘贴', '붙여넣기'],
  'VERIFY & CLAIM': ['VERIFICAR E RESGATAR', 'VERIFICAR Y RECLAMAR', 'ПРОВЕРИТЬ И ЗАБРАТЬ', '验证并领取', '확인하고 받기'],
  'Paste the link to your post first.': ['Cole primeiro o link do seu post.', 'Pega primero el enlace de tu publicación.', 'Сначала вставь ссылку на пост.', '请先粘贴你的帖子链接。', '먼저 게시물 링크를 붙여넣어.'],
  'Checking your post…': ['Conferindo seu post…', 'Revisando tu publicación…', 'Проверяем пост…', '正在检查你的帖子…', '게시물 확인 중…'],
  'Already confirmed — your $MUZZO is on its way.': [
    'Já confirmado — seu $MUZZO está a caminho.', 'Ya confirmado: tu $MUZZO va en camino.', 'Уже подтверждено — твои $MUZZO в пути.', '已经确认过 — 你的 $MUZZO 正在路上。', '이미 확인됐다 — 네 $MUZZO가 가는 중이다.',
  ],
  'Confirmed! Your $MUZZO is on its way.': ['Confirmado! Seu $MUZZO está a caminho.', '¡Confirmado! Tu $MUZZO va en camino.', 'Подтверждено! Твои $MUZZO в пути.', '已确认！你的 $MUZZO 正在路上。', '확인됐다! 네 $MUZZO가 가는 중이다.'],
  'This link was already used on another race. Post this race again and paste the new link.': [
    'Este link já foi usado em outra corrida. Poste esta corrida de novo e cole o link novo.', 'Este enlace ya se usó en otra carrera. Publica esta carrera otra vez y pega el enlace nuevo.', 'Эта ссылка уже ушла на другую гонку. Выложи эту гонку ещё раз и вставь новую ссылку.', '该链接已用于另一场比赛。请重新发布本场比赛并粘贴新链接。', '이 링크는 다른 레이스에 이미 썼다. 이 레이스를 다시 올리고 새 링크를 붙여넣어.',
  ],
  'Could not confirm this link. Try again.': ['Não deu para confirmar este link. Tente de novo.', 'No se pudo confirmar este enlace. Inténtalo de nuevo.', 'Не удалось проверить эту ссылку. Попробуй ещё раз.', '无法确认该链接，请重试。', '이 링크를 확인할 수 없다. 다시 시도해.'],
  'Could not open this post. Paste the link of a public post.': ['Não deu para abrir este post. Cole o link de um post público.', 'No se pudo abrir esta publicación. Pega el enlace de una publicación pública.', 'Этот пост не открылся. Вставь ссылку на публичный пост.', '无法打开该帖子。请粘贴公开帖子的链接。', '이 게시물을 열 수 없다. 공개 게시물의 링크를 붙여넣어.'],
  'This post holds several codes. One post for each race, please.': [
    'Este post tem vários códigos. Um post para cada corrida, por favor.', 'Esta publicación tiene varios códigos. Una publicación por carrera, por favor.', 'В этом посте несколько кодов. Один пост на каждую гонку, пожалуйста.', '该帖子包含多个代码。请每场比赛发一个帖子。', '이 게시물에는 코드가 여러 개다. 레이스마다 게시물을 하나씩 올려.',
  ],
  'This post does not hold the code {code}.': ['Este post não tem o código {code}.', 'Esta publicación no tiene el código {code}.', 'В этом посте нет кода {code}.', '该帖子中没有代码 {code}。', '이 게시물에 코드 {code}가 없다.'],
  'There is no bonus for this race.': ['Esta corrida não tem bônus.', 'Esta carrera no tiene bono.', 'За эту гонку бонуса нет.', '本场比赛没有奖励。', '이 레이스에는 보너스가 없다.'],
};
