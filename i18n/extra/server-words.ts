// What the server says when it refuses something.
import type { Words } from '../words.ts';

/**
 * Turns the server's English refusals into the player's language, covering sign-in, purchases,
 * burns, payments, accounts, race results and tables. A whole sentence serves as the key, so a
 * reworded refusal needs its key here changed to match, down to the punctuation. The values follow
 * the order Portuguese, Spanish, Russian, Chinese, Korean. None of these sentences has a
 * placeholder: amounts, names and waiting times cannot be filled in, and a new variation needs an
 * entry of its own.
 */
export const serverWords: Words = {
  'Something broke here. Try again.': ['Algo quebrou por aqui. Tente de novo.', 'Algo se rompió por aquí. Inténtalo de nuevo.', 'У нас что-то сломалось. Попробуй ещё раз.', '我们这边出了点问题。请重试。', '여기서 뭔가 고장 났다. 다시 해봐.'],
  'The server is being renewed. Try again in a few minutes.': ['O servidor está sendo renovado. Tente de novo em alguns minutos.', 'El servidor se está renovando. Inténtalo de nuevo en unos minutos.', 'Сервер обновляется. Попробуй ещё раз через несколько минут.', '服务器正在更新。请过几分钟再试。', '서버를 새로 바꾸는 중이다. 몇 분 뒤에 다시 해봐.'],
  'Sign in with your wallet again.': ['Entre de novo com a sua carteira.', 'Entra otra vez con tu billetera.', 'Войди через кошелёк ещё раз.', '请重新用钱包登录。', '지갑으로 다시 로그인해.'],
  'Too much was asked at once. Try again in a moment.': [
    'Foram pedidos demais de uma vez. Tente de novo em instantes.', 'Demasiadas peticiones a la vez. Inténtalo de nuevo en un momento.', 'Слишком много запросов сразу. Попробуй ещё раз чуть позже.', '一次请求太多了。请稍后再试。', '한꺼번에 요청이 너무 많다. 잠시 후 다시 해봐.',
  ],
  'One after another, please.': ['Um de cada vez, por favor.', 'De uno en uno, por favor.', 'По очереди, пожалуйста.', '请一个一个来。', '하나씩 차례로 해.'],
  'This wallet did not sign that.': ['Esta carteira não assinou isso.', 'Esta billetera no firmó eso.', 'Этот кошелёк такого не подписывал.', '这不是该钱包的签名。', '이 지갑이 서명한 것이 아니다.'],
  'This sign-in is not valid any more. Try again.': ['Este login já venceu. Tente de novo.', 'Este inicio de sesión ya venció. Inténtalo de nuevo.', 'Этот вход устарел. Попробуй ещё раз.', '这次登录已失效。请重试。', '로그인 시간이 지났다. 다시 해봐.'],

  'These levels count already.': ['Esses níveis já estão valendo.', 'Esos niveles ya están activos.', 'Эти уровни уже действуют.', '这些等级已经生效。', '이미 적용된 레벨이다.'],
  'Your first nickname is free: create your profile.': ['Seu primeiro apelido é grátis: crie seu perfil.', 'Tu primer apodo es gratis: crea tu perfil.', 'Первый ник бесплатный: создай профиль.', '第一个昵称免费：先创建资料吧。', '첫 닉네임은 무료다. 프로필을 만들어.'],
  'There is no such burn.': ['Essa queima não existe.', 'Esa quema no existe.', 'Такого сжигания нет.', '没有这笔销毁。', '그런 소각은 없다.'],
  'Your free vehicle is taken already.': ['Você já pegou seu veículo grátis.', 'Ya te llevaste tu vehículo gratis.', 'Бесплатную машину ты уже забрал.', '你已经领过免费车了。', '무료 차는 이미 받았다.'],
  'This vehicle is yours already.': ['Este veículo já é seu.', 'Este vehículo ya es tuyo.', 'Эта машина уже твоя.', '这辆车已经是你的了。', '이미 네 차다.'],

  'You have asked for this too often without paying. Try again in an hour.': [
    'Você pediu isto vezes demais sem pagar. Tente de novo em uma hora.', 'Has pedido esto demasiadas veces sin pagar. Inténtalo de nuevo en una hora.', 'Ты слишком часто просил это и не платил. Попробуй через час.', '你多次请求却没有付款。请一小时后再试。', '내지 않고 너무 자주 요청했다. 한 시간 뒤에 다시 해봐.',
  ],
  'Your last burn may still arrive. One moment, so that you never burn twice.': [
    'Sua última queima ainda pode chegar. Um momento, para você nunca queimar duas vezes.', 'Tu última quema aún puede llegar. Un momento, para que nunca quemes dos veces.', 'Последнее сжигание ещё может дойти. Минутку, чтобы не сжечь дважды.', '你上一次销毁可能还会到账。请稍等，以免重复销毁。', '마지막 소각이 아직 도착할 수 있다. 두 번 태우지 않도록 잠시만.',
  ],
  'Your last payment may still arrive. One moment, so that you never pay twice.': [
    'Seu último pagamento ainda pode chegar. Um momento, para você nunca pagar duas vezes.', 'Tu último pago aún puede llegar. Un momento, para que nunca pagues dos veces.', 'Последний платёж ещё может дойти. Минутку, чтобы не заплатить дважды.', '你上一笔付款可能还会到账。请稍等，以免重复付款。', '마지막 결제가 아직 도착할 수 있다. 두 번 내지 않도록 잠시만.',
  ],
  'The burn never reached the chain; nothing was burned.': ['A queima não chegou à rede; nada foi queimado.', 'La quema nunca llegó a la red; no se quemó nada.', 'Сжигание не дошло до сети; ничего не сожжено.', '销毁没有到达区块链；没有销毁任何代币。', '소각이 체인에 닿지 않았다. 타 버린 것은 없다.'],
  'The chain does not answer. Nothing is lost: try again in a moment.': [
    'A rede não responde. Nada se perdeu: tente de novo em instantes.', 'La red no responde. No se ha perdido nada: inténtalo de nuevo en un momento.', 'Сеть не отвечает. Ничего не потеряно: попробуй ещё раз чуть позже.', '区块链没有响应。没有任何损失：请稍后再试。', '체인이 답하지 않는다. 잃은 것은 없다. 잠시 후 다시 해봐.',
  ],
  'Your payment never reached the chain; nothing was paid.': [
    'Seu pagamento não chegou à blockchain; nada foi pago.', 'Tu pago nunca llegó a la blockchain; no se pagó nada.', 'Платёж не дошёл до блокчейна; ничего не уплачено.', '你的付款没有到达区块链；没有扣款。', '결제가 블록체인에 닿지 않았다. 아무것도 빠져나가지 않았다.',
  ],
  'The payment is not final yet.': ['O pagamento ainda não foi confirmado.', 'El pago aún no está confirmado.', 'Платёж ещё не подтверждён.', '付款尚未最终确认。', '결제가 아직 확정되지 않았다.'],
  'This is not a signature.': ['Isto não é uma assinatura.', 'Esto no es una firma.', 'Это не подпись.', '这不是有效签名。', '서명이 아니다.'],
  'The payment failed, nothing was taken.': ['O pagamento falhou, nada foi cobrado.', 'El pago falló, no se cobró nada.', 'Платёж не прошёл, ничего не списано.', '付款失败，没有扣款。', '결제에 실패했다. 빠져나간 것은 없다.'],
  'This is not the payment that was asked for.': ['Este não é o pagamento que pedimos.', 'Este no es el pago que se pidió.', 'Это не тот платёж, который просили.', '这不是所要求的付款。', '요청한 결제가 아니다.'],
  'The chain is busy. Try again in a moment.': ['A rede está ocupada. Tente de novo em instantes.', 'La red está ocupada. Inténtalo de nuevo en un momento.', 'Сеть перегружена. Попробуй ещё раз чуть позже.', '区块链正忙。请稍后再试。', '체인이 바쁘다. 잠시 후 다시 해봐.'],
  'Your wallet has not enough SOL for the fee.': ['Sua carteira não tem SOL suficiente para a taxa.', 'Tu billetera no tiene SOL suficiente para la comisión.', 'В кошельке не хватает SOL на комиссию.', '你的钱包里没有足够的 SOL 支付手续费。', '지갑에 수수료로 낼 SOL이 모자란다.'],
  'The chain did not take this payment; nothing was paid.': ['A rede não aceitou este pagamento; nada foi pago.', 'La red no aceptó este pago; no se pagó nada.', 'Сеть не приняла этот платёж; ничего не списано.', '区块链没有接受这笔付款；没有扣款。', '체인이 이 결제를 받지 않았다. 빠져나간 것은 없다.'],
  'This server has no paid modes.': ['Este servidor não tem modos pagos.', 'Este servidor no tiene modos de pago.', 'На этом сервере нет платных режимов.', '此服务器没有付费模式。', '이 서버에는 유료 모드가 없다.'],

  'Sign up again: this account is not known here.': ['Cadastre-se de novo: esta conta não existe aqui.', 'Regístrate de nuevo: aquí no conocemos esta cuenta.', 'Зарегистрируйся снова: здесь такого аккаунта нет.', '请重新注册：这里没有此账户。', '다시 가입해. 여기에 없는 계정이다.'],
  'This way to sign up is closed.': ['Este cadastro está fechado.', 'Este registro está cerrado.', 'Так зарегистрироваться сейчас нельзя.', '该注册方式已关闭。', '이 방법으로는 가입할 수 없다.'],
  'Too many sign up from your network right now. Try again in ten minutes.': [
    'Gente demais se cadastrando pela sua rede agora. Tente de novo em dez minutos.', 'Demasiada gente se registra desde tu red ahora. Inténtalo de nuevo en diez minutos.', 'Из твоей сети сейчас регистрируется слишком много людей. Попробуй через десять минут.', '你所在的网络目前注册人数过多。请十分钟后再试。', '지금 네 네트워크에서 가입이 너무 많다. 10분 뒤에 다시 해봐.',
  ],
  'Sign up from the page of the game.': ['Cadastre-se pela página do jogo.', 'Regístrate desde la página del juego.', 'Регистрируйся на странице игры.', '请从游戏页面注册。', '게임 페이지에서 가입해.'],
  'You have a nickname already.': ['Você já tem um apelido.', 'Ya tienes un apodo.', 'У тебя уже есть ник.', '你已经有昵称了。', '이미 닉네임이 있다.'],
  'Create your driver profile first.': ['Crie seu perfil de piloto primeiro.', 'Crea primero tu perfil de piloto.', 'Сначала создай профиль пилота.', '请先创建车手资料。', '먼저 드라이버 프로필을 만들어.'],

  'There is no such track.': ['Essa pista não existe.', 'Esa pista no existe.', 'Такой трассы нет.', '没有这条赛道。', '그런 트랙은 없다.'],
  'This race was not issued, or too long ago.': ['Esta corrida não foi liberada, ou faz tempo demais.', 'Esta carrera no se emitió, o fue hace demasiado.', 'Эту гонку не выдавали, или это было слишком давно.', '这场比赛未经发放，或已过期。', '발급되지 않았거나 너무 오래된 레이스다.'],
  'Your car did not cross the line.': ['Seu carro não cruzou a linha de chegada.', 'Tu coche no cruzó la meta.', 'Твоя машина не пересекла финиш.', '你的车没有冲过终点线。', '네 차는 결승선을 넘지 못했다.'],
  'This is not the race that was issued to you.': ['Esta não é a corrida que você recebeu.', 'Esta no es la carrera que se te emitió.', 'Это не та гонка, которую тебе выдали.', '这不是发放给你的那场比赛。', '너에게 발급된 레이스가 아니다.'],
  'The log of this race is broken.': ['O registro desta corrida está danificado.', 'El registro de esta carrera está dañado.', 'Запись этой гонки повреждена.', '这场比赛的记录已损坏。', '이 레이스의 기록이 손상됐다.'],
  'This race is not over yet.': ['Esta corrida ainda não acabou.', 'Esta carrera aún no ha terminado.', 'Эта гонка ещё не закончилась.', '这场比赛还没有结束。', '아직 끝나지 않은 레이스다.'],
  'You were in another race at that time.': ['Você estava em outra corrida nessa hora.', 'A esa hora estabas en otra carrera.', 'В это время ты был в другой гонке.', '那段时间你正在另一场比赛中。', '그 시간에는 다른 레이스를 달리고 있었다.'],
  'This race was driven in another version of the game. Reload the page.': [
    'Esta corrida foi em outra versão do jogo. Recarregue a página.', 'Esta carrera se corrió en otra versión del juego. Recarga la página.', 'Эта гонка прошла в другой версии игры. Обнови страницу.', '这场比赛用的是另一个游戏版本。请刷新页面。', '다른 버전의 게임에서 달린 레이스다. 페이지를 새로고침해.',
  ],
  'There is no such race.': ['Essa corrida não existe.', 'Esa carrera no existe.', 'Такой гонки нет.', '没有这场比赛。', '그런 레이스는 없다.'],
  'race not verified': ['corrida não verificada', 'carrera no verificada', 'гонка не проверена', '比赛未经验证', '확인되지 않은 레이스'],
  'This entry is not paid.': ['Esta entrada não foi paga.', 'Esta entrada no está pagada.', 'Этот взнос не уплачен.', '这笔参赛费尚未支付。', '참가비를 내지 않았다.'],
  'This entry was raced for.': ['Esta entrada já foi usada numa corrida.', 'Esta entrada ya se usó en una carrera.', 'За этот взнос уже гоняли.', '这笔参赛费已经用过。', '이미 달린 참가비다.'],

  'This wallet holds no such boards.': ['Esta carteira não reservou essas placas.', 'Esta billetera no tiene reservadas esas vallas.', 'У этого кошелька нет таких щитов.', '该钱包没有预留这些广告牌。', '이 지갑이 잡아 둔 광고판이 아니다.'],

  'No entry was asked of you here.': ['Ninguém pediu entrada a você aqui.', 'Aquí no se te pidió ninguna entrada.', 'Здесь с тебя взноса не просили.', '这里没有向你收取参赛费。', '여기서는 참가비를 요구하지 않았다.'],
  'Your entry for this table is not paid.': ['Sua entrada nesta mesa não foi paga.', 'Tu entrada en esta mesa no está pagada.', 'Твой взнос за этот стол не уплачен.', '你还没有支付这张牌桌的参赛费。', '이 테이블의 참가비를 내지 않았다.'],
  'This race was cut off. If it does not go on, every entry comes back.': [
    'Esta corrida caiu. Se ela não continuar, todas as entradas voltam.', 'Esta carrera se cortó. Si no sigue, todas las entradas vuelven.', 'Гонка прервалась. Если не продолжится, все взносы вернутся.', '比赛中断了。如果无法继续，所有参赛费都会退还。', '레이스가 끊겼다. 이어지지 않으면 참가비는 모두 돌아간다.',
  ],
  'This race goes on in another window.': ['Esta corrida continua em outra janela.', 'Esta carrera sigue en otra ventana.', 'Эта гонка идёт в другом окне.', '这场比赛正在另一个窗口进行。', '이 레이스는 다른 창에서 계속되고 있다.'],
  'You left this race.': ['Você saiu desta corrida.', 'Saliste de esta carrera.', 'Ты покинул эту гонку.', '你已退出这场比赛。', '이 레이스에서 나갔다.'],
  'This table is not racing yet.': ['Esta mesa ainda não está correndo.', 'Esta mesa aún no está corriendo.', 'За этим столом ещё не гоняют.', '这张牌桌还没开赛。', '이 테이블은 아직 달리지 않는다.'],
  'Slowly: the others are still reading.': ['Calma: os outros ainda estão lendo.', 'Despacio: los demás aún están leyendo.', 'Помедленнее: остальные ещё читают.', '慢一点：别人还在看呢。', '천천히. 다들 아직 읽는 중이다.'],
  'Nobody reads this any more.': ['Ninguém mais lê isto.', 'Esto ya no lo lee nadie.', 'Этого уже никто не прочтёт.', '已经没人看了。', '이제 아무도 읽지 않는다.'],
  'There is no such table.': ['Essa mesa não existe.', 'Esa mesa no existe.', 'Такого стола нет.', '没有这张牌桌。', '그런 테이블은 없다.'],
  'Nobody has proposed anything.': ['Ninguém propôs nada.', 'Nadie ha propuesto nada.', 'Никто ничего не предлагал.', '还没有人提议。', '아무도 제안하지 않았다.'],

  'WALLET NOT CONNECTED': ['CARTEIRA NÃO CONECTADA', 'BILLETERA SIN CONECTAR', 'КОШЕЛЁК НЕ ПОДКЛЮЧЁН', '钱包未连接', '지갑 연결 안 됨'],
  'NOT ENOUGH CREDITS': ['CRÉDITOS INSUFICIENTES', 'FALTAN CRÉDITOS', 'НЕ ХВАТАЕТ КРЕДИТОВ', '点数不足', '크레딧 부족'],
};
