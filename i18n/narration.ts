// The announcer's lines. {a} is the wrecked car or the leader, {b} the attacker; each language puts them where it needs them.
import type { Words } from './words.ts';

export const narration: Words = {
  '{a} IS TOAST!': ['{a} VIROU TORRADA!', '¡{a} QUEDÓ FRITO!', '{a} ПОДЖАРЕН!', '{a} 烤焦了！', '{a} 완전히 탔다!'],
  '{a} GOT REKT!': ['{a} FOI REKT!', '¡{a} QUEDÓ REKT!', '{a} — REKT!', '{a} 爆仓了！', '{a} 박살!'],
  '{a} IS LIQUIDATED!': ['{a} FOI LIQUIDADO!', '¡{a} LIQUIDADO!', '{a}: ЛИКВИДАЦИЯ!', '{a} 被清算！', '{a} 청산!'],
  'SCRATCH ONE {a}!': ['RISCA {a} DA LISTA!', '¡TACHA A {a} DE LA LISTA!', 'ВЫЧЁРКИВАЕМ {a}!', '划掉 {a}！', '{a} 명단에서 삭제!'],
  '{a} WENT TO ZERO!': ['{a} FOI A ZERO!', '¡{a} SE FUE A CERO!', '{a} УПАЛ В НОЛЬ!', '{a} 归零！', '{a} 0원행!'],
  '{a} IS EXIT LIQUIDITY!': ['{a} VIROU LIQUIDEZ DE SAÍDA!', '¡{a} ES LA LIQUIDEZ DE SALIDA!', '{a} ОПЛАТИЛ ЧУЖОЙ ВЫХОД!', '{a} 成了接盘侠！', '{a} 물량 받이 신세!'],
  '{b} TAKES OUT {a}!': ['{b} TIRA {a} DA PISTA!', '¡{b} ELIMINA A {a}!', '{b} ВЫНОСИТ {a}!', '{b} 干掉了 {a}！', '{b}, {a} 처치!'],
  '{b} SENDS {a} TO ZERO!': ['{b} MANDA {a} PRA ZERO!', '¡{b} MANDA A {a} A CERO!', '{b} ОБНУЛЯЕТ {a}!', '{b} 把 {a} 打到归零！', '{b}, {a} 0으로 보냈다!'],
  '{b} RUGGED {a}!': ['{b} PUXOU O TAPETE DE {a}!', '¡{b} LE QUITÓ LA ALFOMBRA A {a}!', '{b} ВЫДЕРНУЛ КОВЁР ИЗ-ПОД {a}!', '{b} 割了 {a} 的韭菜！', '{b}, {a} 러그풀!'],
  '{b} LIQUIDATES {a}!': ['{b} LIQUIDA {a}!', '¡{b} LIQUIDA A {a}!', '{b} ЛИКВИДИРУЕТ {a}!', '{b} 清算了 {a}！', '{b}, {a} 청산 완료!'],
  '{b} JUST DUMPED ON {a}!': ['{b} DESPEJOU TUDO EM {a}!', '¡{b} LE SOLTÓ TODO A {a}!', '{b} СЛИЛ ВСЁ НА {a}!', '{b} 全砸在 {a} 头上！', '{b}, {a}에게 전부 투하!'],

  "THAT'S A TAKEDOWN!": ['ISSO É UM ABATE!', '¡ESO ES UN DERRIBO!', 'ЕСТЬ НОКАУТ!', '漂亮击倒！', '테이크다운!'],
  'YOU RUGGED THEM!': ['VOCÊ PUXOU O TAPETE!', '¡ALFOMBRA FUERA!', 'КОВЁР ВЫДЕРНУТ!', '韭菜割到手了！', '제대로 러그풀!'],
  'CLEAN LIQUIDATION!': ['LIQUIDAÇÃO LIMPA!', '¡LIQUIDACIÓN LIMPIA!', 'ЧИСТАЯ ЛИКВИДАЦИЯ!', '干净利落的清算！', '깔끔한 청산!'],
  "SOMEBODY'S BAGS ARE LIGHTER!": ['ALGUÉM FICOU MAIS LEVE!', '¡ALGUIEN VA MÁS LIGERO!', 'КТО-ТО СТАЛ БЕДНЕЕ!', '有人的仓位变轻了！', '누군가 지갑이 가벼워졌다!'],

  'YOU GOT REKT!': ['VOCÊ FOI REKT!', '¡QUEDASTE REKT!', 'ТЕБЯ РАЗНЕСЛИ!', '你爆仓了！', '박살났다!'],
  'DOWN BAD!': ['TÁ FEIO!', '¡PINTA MAL!', 'ВСЁ ПЛОХО!', '跌惨了！', '완전 폭락!'],
  'STRAIGHT TO ZERO!': ['DIRETO PRA ZERO!', '¡DIRECTO A CERO!', 'ПРЯМИКОМ В НОЛЬ!', '直接归零！', '그대로 0원!'],
  'SHAKE IT OFF!': ['SACODE A POEIRA!', '¡SACÚDETE Y SIGUE!', 'ОТРЯХНИСЬ И ВПЕРЁД!', '抖一抖，继续！', '털고 일어나!'],

  '{a} TAKES THE LEAD!': ['{a} ASSUME A PONTA!', '¡{a} TOMA LA PUNTA!', '{a} ВЫХОДИТ ВПЕРЁД!', '{a} 取得领先！', '{a} 선두로!'],
  '{a} IS PRINTING!': ['{a} TÁ IMPRIMINDO!', '¡{a} IMPRIME BILLETES!', '{a} ПЕЧАТАЕТ ДЕНЬГИ!', '{a} 正在印钞！', '{a} 돈 찍는 중!'],
  '{a} IS IN FRONT!': ['{a} ESTÁ NA FRENTE!', '¡{a} VA DELANTE!', '{a} ВПЕРЕДИ ВСЕХ!', '{a} 跑在最前！', '{a} 맨 앞이다!'],
  '{a} MOVES THE CHART!': ['{a} MEXE O GRÁFICO!', '¡{a} MUEVE EL GRÁFICO!', '{a} ДВИГАЕТ ГРАФИК!', '{a} 拉动了行情！', '{a} 차트를 움직인다!'],

  'NICE MOVE!': ['BELA MANOBRA!', '¡BUENA MANIOBRA!', 'КРАСИВО!', '好身手！', '멋진 추월!'],
  'UP ONE!': ['MAIS UMA POSIÇÃO!', '¡UN PUESTO MÁS!', 'ПЛЮС ОДИН!', '上升一位！', '한 계단 위로!'],
  'CLIMBING!': ['SUBINDO!', '¡SUBIENDO!', 'РАСТЁМ!', '节节攀升！', '올라간다!'],
  "THAT'S THE LINE!": ['ESSA É A LINHA!', '¡ESA ES LA TRAZADA!', 'ВОТ ЭТО ТРАЕКТОРИЯ!', '就是这条线！', '그 라인이야!'],

  'YOU DROPPED A PLACE!': ['PERDEU UMA POSIÇÃO!', '¡PERDISTE UN PUESTO!', 'МИНУС МЕСТО!', '你掉了一位！', '한 계단 내려갔다!'],
  'THEY GOT YOU!': ['TE PASSARAM!', '¡TE PASARON!', 'ТЕБЯ ОБОШЛИ!', '你被超了！', '추월당했다!'],
  'HOLD YOUR LINE!': ['SEGURA A LINHA!', '¡MANTÉN TU TRAZADA!', 'ДЕРЖИ ТРАЕКТОРИЮ!', '守住路线！', '라인을 지켜!'],

  'SIDEWAYS!': ['DE LADO!', '¡DE LADO!', 'БОКОМ!', '横着走！', '옆으로 간다!'],
  'LOOK AT THAT ANGLE!': ['OLHA ESSE ÂNGULO!', '¡MIRA ESE ÁNGULO!', 'КАКОЙ УГОЛ!', '看这角度！', '저 각도 좀 봐!'],
  "SMOKE 'EM!": ['FUMAÇA NELES!', '¡DALES HUMO!', 'ДЫМУ ИМ!', '让他们吃烟！', '연기나 먹여라!'],
  'BEAUTY FUELS CHAOS!': ['BELEZA MOVE O CAOS!', '¡LA BELLEZA MUEVE EL CAOS!', 'КРАСОТА ПИТАЕТ ХАОС!', '美貌点燃混乱！', '아름다움이 혼돈의 연료!'],

  'FINAL LAP!': ['ÚLTIMA VOLTA!', '¡ÚLTIMA VUELTA!', 'ПОСЛЕДНИЙ КРУГ!', '最后一圈！', '마지막 랩!'],
  'LAST LAP - SEND IT!': ['ÚLTIMA VOLTA - PÉ EMBAIXO!', '¡ÚLTIMA VUELTA - A FONDO!', 'ПОСЛЕДНИЙ КРУГ - ЖМИ!', '最后一圈 - 全力冲！', '마지막 랩 - 밟아!'],
  'ONE TO GO!': ['FALTA UMA!', '¡FALTA UNA!', 'ЕЩЁ ОДИН КРУГ!', '还剩一圈！', '한 바퀴 남았다!'],

  'GREEN LIGHT - GO!': ['LUZ VERDE - VAI!', '¡LUZ VERDE - VAMOS!', 'ЗЕЛЁНЫЙ - ПОЕХАЛИ!', '绿灯 - 冲！', '초록불 - 출발!'],
  "THEY'RE OFF!": ['LARGARAM!', '¡ARRANCARON!', 'ОНИ СТАРТОВАЛИ!', '发车了！', '출발했다!'],
  'SEND IT!': ['PÉ EMBAIXO!', '¡A FONDO!', 'ЖМИ!', '全力冲！', '밟아!'],
};
