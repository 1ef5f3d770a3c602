// A race at a table: who is missing, the line, the way out, the result.
import type { Words } from '../words.ts';

/**
 * Words for a paid race shared by several players, from the wait on the grid through connection
 * trouble and quitting to the pot and the prizes. Values run Portuguese, Spanish, Russian,
 * Chinese, Korean. 'waiting for' is a lead-in: with 3 players missing it gives 'faltam 3' or
 * '还差人数：3'. 'QUIT' and 'quit' are separate keys, the first an action (SAIR), the second a driver's
 * status (saiu). The money rules differ by ending: a quitter's stake goes to whoever finishes,
 * while a race without a result returns it, so those two texts must never be blended.
 */
export const tableRace: Words = {
  // Before the number of players.
  'waiting for': ['faltam', 'faltan', 'ждём ещё', '还差人数：', '기다리는 인원:'],
  'everyone is here': ['todo mundo no grid', 'ya están todos', 'все на месте', '全员到齐', '모두 모였다'],
  'connection': ['conexão', 'conexión', 'связь', '连接', '연결'],
  'No signal. Hold the wheel…': [
    'Sem sinal. Segura o volante…',
    'Sin señal. Aguanta el volante…',
    'Нет сигнала. Держи руль…',
    '没有信号。握紧方向盘…',
    '신호 없음. 핸들 꽉 잡아…',
  ],
  'Slow line: your car answers late.': [
    'Conexão lenta: seu carro responde atrasado.',
    'Conexión lenta: tu coche responde tarde.',
    'Связь медленная: машина слушается с задержкой.',
    '网络较慢：你的车反应会延迟。',
    '연결이 느리다: 차가 늦게 반응한다.',
  ],

  'QUIT': ['SAIR', 'SALIR', 'ВЫЙТИ', '退出', '나가기'],
  'Leave the race? Your $MUZZO stays in the pot and goes to whoever finishes.': [
    'Sair da corrida? Seu $MUZZO fica no pote e vai para quem terminar.',
    '¿Dejar la carrera? Tu $MUZZO se queda en el bote y va para quien termine.',
    'Выйти из гонки? Твои $MUZZO останутся в банке и достанутся тем, кто доедет.',
    '退出比赛？你的 $MUZZO 会留在奖池里，归完赛者所有。',
    '레이스를 떠날까? 네 $MUZZO는 판돈에 남아 완주한 사람에게 간다.',
  ],
  'You left the race.': ['Você saiu da corrida.', 'Dejaste la carrera.', 'Ты вышел из гонки.', '你退出了比赛。', '레이스를 떠났다.'],

  'Waiting for the other players…': [
    'Esperando os outros chegarem…',
    'Esperando a los demás…',
    'Ждём остальных…',
    '等待其他玩家…',
    '다른 플레이어를 기다리는 중…',
  ],
  'No result: the $MUZZO goes back': [
    'Sem resultado: o $MUZZO volta',
    'Sin resultado: el $MUZZO vuelve',
    'Без результата: $MUZZO вернутся',
    '没有结果：$MUZZO 将退回',
    '결과 없음: $MUZZO는 돌아간다',
  ],
  'quit': ['saiu', 'abandonó', 'сошёл', '退赛', '기권'],
  'Pot': ['Pote', 'Bote', 'Банк', '奖池', '판돈'],
  'prizes are recorded and paid by the treasury signer.': [
    'os prêmios ficam registrados, e a tesouraria paga.',
    'los premios quedan registrados y los paga la tesorería.',
    'призы записаны, их выплачивает казна.',
    '奖金已记录，由金库支付。',
    '상금은 기록되고 금고가 지급한다.',
  ],
};
