// The show after the flag.
import type { Words } from '../words.ts';

/**
 * Translates the results after a race, from the finishing place through rank and rewards to the
 * bonus for sharing, each row keyed by its English text with Portuguese, Spanish, Russian, Chinese
 * and Korean in that order. Keys are whole texts: 'Collect $MUZZO on the track' and the longer one
 * ending in 'to earn more' are separate rows, and a change to one leaves the other as it was.
 * Capitals count as well, so 'Balance' would not serve for 'BALANCE'. The Russian for 'COINS' is
 * in the form that follows a number, as in '50 МОНЕТ'. $MUZZO stays untranslated in every
 * language.
 */
export const ceremony: Words = {
  'VICTORY': ['VITÓRIA', 'VICTORIA', 'ПОБЕДА', '夺冠', '승리'],
  'PODIUM FINISH': ['NO PÓDIO', 'EN EL PODIO', 'НА ПОДИУМЕ', '登上领奖台', '시상대 입성'],
  'RACE COMPLETE': ['FIM DE PROVA', 'EN META', 'ФИНИШ', '比赛结束', '완주'],
  'PRACTICE MODE': ['TREINO', 'PRÁCTICA', 'ТРЕНИРОВКА', '练习模式', '연습 모드'],

  'TOTAL TIME': ['TEMPO TOTAL', 'TIEMPO TOTAL', 'ОБЩЕЕ ВРЕМЯ', '总用时', '총 시간'],
  'DESTROYED': ['DESTRUÍDO', 'DESTRUIDO', 'УНИЧТОЖЕН', '被摧毁', '파괴됨'],
  'REWARDS': ['RECOMPENSAS', 'RECOMPENSAS', 'НАГРАДЫ', '奖励', '보상'],
  'CHAMPIONSHIP STANDINGS': ['TABELA DO CAMPEONATO', 'TABLA DEL CAMPEONATO', 'ТАБЛИЦА ЧЕМПИОНАТА', '锦标赛排名', '챔피언십 순위'],

  'RANK PROGRESS': ['SUA PATENTE', 'TU RANGO', 'ТВОЙ РАНГ', '段位进度', '랭크 진행'],
  'RANK TOTAL': ['TOTAL', 'TOTAL', 'ВСЕГО', '总计', '누적'],
  'RANK UP': ['SUBIU DE PATENTE', 'SUBES DE RANGO', 'НОВЫЙ РАНГ', '段位提升', '랭크 상승'],

  '$MUZZO FREE': ['$MUZZO GRÁTIS', '$MUZZO GRATIS', '$MUZZO ДАРОМ', '免费 $MUZZO', '$MUZZO 무료'],
  'COLLECTED': ['COLETADOS', 'RECOGIDOS', 'СОБРАНО', '已收集', '획득'],
  'Win the race to receive them': ['Vença a corrida para levar', 'Gana la carrera para llevártelos', 'Выиграй гонку, и они твои', '赢下比赛就归你', '레이스를 이기면 네 것'],
  'Collect $MUZZO on the track': ['Pegue $MUZZO na pista', 'Recoge $MUZZO en la pista', 'Собирай $MUZZO на трассе', '在赛道上收集 $MUZZO', '트랙에서 $MUZZO를 모아라'],
  'Collect $MUZZO on the track to earn more': [
    'Pegue $MUZZO na pista para ganhar mais',
    'Recoge $MUZZO en la pista para ganar más',
    'Собирай $MUZZO на трассе, чтобы заработать больше',
    '在赛道上收集 $MUZZO，赚得更多',
    '트랙에서 $MUZZO를 모아 더 벌어라',
  ],
  'SHARE TO EARN': ['POSTE E GANHE', 'COMPARTE Y GANA', 'ЗА РЕПОСТ', '分享就得', '공유하고 받기'],
  'You only get this $MUZZO if you share. Post your race on X or Telegram and paste the link to claim.': [
    'Este $MUZZO só vem se você compartilhar. Poste sua corrida no X ou no Telegram e cole o link para resgatar.',
    'Este $MUZZO solo llega si compartes. Publica tu carrera en X o Telegram y pega el enlace para cobrarlo.',
    'Эти $MUZZO — только за репост. Выложи гонку в X или Telegram и вставь ссылку, чтобы забрать.',
    '分享了才有这份 $MUZZO。把比赛发到 X 或 Telegram，再粘贴链接领取。',
    '이 $MUZZO는 공유해야 받는다. X나 Telegram에 레이스를 올리고 링크를 붙여넣어라.',
  ],
  'Preparing your share code…': ['Preparando seu código…', 'Preparando tu código…', 'Готовим твой код…', '正在准备分享码…', '공유 코드 준비 중…'],
  'Paid by the house when you win and share. No stake, no cost.': [
    'A casa paga quando você vence e compartilha. Sem aposta, sem custo.',
    'Paga la casa cuando ganas y compartes. Sin apuesta, sin costo.',
    'Платит заведение, когда ты побеждаешь и делишься. Без ставок и затрат.',
    '你夺冠并分享，庄家买单。无需下注，没有成本。',
    '이기고 공유하면 하우스가 낸다. 판돈도 비용도 없다.',
  ],
  'COINS': ['MOEDAS', 'MONEDAS', 'МОНЕТ', '金币', '코인'],
  'Balance': ['Saldo', 'Saldo', 'Баланс', '余额', '잔액'],
  'Spend them on car upgrades in the garage.': ['Gaste em melhorias na garagem.', 'Gástalas en mejoras en el garaje.', 'Потрать их на улучшения в гараже.', '去车库用它升级赛车。', '차고에서 업그레이드에 써라.'],
  'GARAGE': ['GARAGEM', 'GARAJE', 'ГАРАЖ', '车库', '차고'],
};
