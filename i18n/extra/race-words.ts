// A race beside the announcer's lines: instruments, start lights, notices, and the phone held upright.
import type { Words } from '../words.ts';

/**
 * Supplies the on-screen text of a race in five languages beside the English: gauges, start
 * lights, camera names, fullscreen help, target lock, unlocks and result notices. The English text
 * is itself the key, and its array holds Portuguese, Spanish, Russian, Chinese and Korean in that
 * order. No slot names its language, so position alone decides which text a player gets, and a
 * swapped pair would show the wrong language without looking wrong in the table. The module is
 * pure data: it runs no code, and its type-only import is gone at run time.
 */
export const raceWords: Words = {
  'Armor': ['Blindagem', 'Blindaje', 'Броня', '护甲', '장갑'],
  'Health': ['Vida', 'Vida', 'Корпус', '耐久', '내구도'],
  'Nitro': ['Nitro', 'Nitro', 'Нитро', '氮气', '니트로'],
  'Time': ['Tempo', 'Tiempo', 'Время', '时间', '시간'],
  'LAP': ['VOLTA', 'VUELTA', 'КРУГ', '圈', '랩'],
  'LAPS': ['VOLTAS', 'VUELTAS', 'КРУГА', '圈', '랩'],
  'ARE YOU READY?': ['PREPARADO?', '¿LISTO?', 'ГОТОВ?', '准备好了吗？', '준비됐나?'],
  'GO!': ['VAI!', '¡YA!', 'МАРШ!', '出发！', '출발!'],
  'CONTROL:': ['CONTROLE:', 'CONTROL:', 'УПРАВЛЕНИЕ:', '操控：', '조작:'],
  'Quitting a paid race forfeits your $MUZZO. That is the deal.': [
    'Sair de uma corrida paga perde o seu $MUZZO. É o combinado.',
    'Salir de una carrera pagada pierde tu $MUZZO. Ese es el trato.',
    'Выйдешь из платной гонки — потеряешь свои $MUZZO. Таков уговор.',
    '退出付费比赛将失去你的 $MUZZO。这是规矩。',
    '유료 레이스를 나가면 $MUZZO를 잃는다. 약속은 약속이다.',
  ],

  'driving view': ['câmera', 'cámara', 'вид на гонку', '驾驶视角', '주행 시점'],
  'ABOVE THE CAR': ['ACIMA DO CARRO', 'SOBRE EL COCHE', 'НАД МАШИНОЙ', '车顶上方', '차량 위'],
  'COCKPIT': ['COCKPIT', 'CABINA', 'КАБИНА', '驾驶舱', '운전석'],
  'HOOD CAM': ['CÂMERA DO CAPÔ', 'CÁMARA DEL CAPÓ', 'КАПОТ', '引擎盖', '보닛'],

  'Fullscreen': ['Tela cheia', 'Pantalla completa', 'Во весь экран', '全屏', '전체 화면'],
  'Exit fullscreen': ['Sair da tela cheia', 'Salir de pantalla completa', 'Выйти из полного экрана', '退出全屏', '전체 화면 종료'],
  'EXIT FULLSCREEN': ['SAIR DA TELA CHEIA', 'EN VENTANA', 'В ОКНО', '退出全屏', '전체 화면 종료'],
  'Fullscreen is blocked by the browser.': [
    'A tela cheia foi bloqueada pelo navegador.',
    'El navegador bloquea la pantalla completa.',
    'Браузер не разрешает полный экран.',
    '浏览器阻止了全屏。',
    '브라우저가 전체 화면을 막았다.',
  ],
  'Your browser has no fullscreen here. Use F11.': [
    'Seu navegador não permite tela cheia aqui. Use F11.',
    'Tu navegador no permite pantalla completa aquí. Usa F11.',
    'Твой браузер не умеет полный экран здесь. Нажми F11.',
    '你的浏览器在这里不支持全屏。请按 F11。',
    '이 브라우저에서는 전체 화면이 안 된다. F11을 눌러.',
  ],
  'Your browser has no fullscreen here. On an iPhone: Share → Add to Home Screen. On others: open the game in Chrome.': [
    'Seu navegador não permite tela cheia aqui. No iPhone: Compartilhar → Adicionar à Tela de Início. Em outros: abra o jogo no Chrome.',
    'Tu navegador no permite pantalla completa aquí. En iPhone: Compartir → Añadir a pantalla de inicio. En otros: abre el juego en Chrome.',
    'Твой браузер не умеет полный экран здесь. На iPhone: Поделиться → На экран «Домой». На других: открой игру в Chrome.',
    '你的浏览器在这里不支持全屏。iPhone：分享 → 添加到主屏幕。其他手机：用 Chrome 打开游戏。',
    '이 브라우저에서는 전체 화면이 안 된다. iPhone: 공유 → 홈 화면에 추가. 그 외: Chrome에서 게임을 열어.',
  ],

  // The light on the gauge, not the key.
  'SHIFT': ['TROCA', 'CAMBIO', 'ВВЕРХ', '换挡', '변속'],
  'LOCKED · {name}': ['NA MIRA · {name}', 'FIJADO · {name}', 'ЦЕЛЬ · {name}', '已锁定 · {name}', '조준 완료 · {name}'],
  'LOCKING': ['MIRANDO', 'APUNTANDO', 'НАВОДКА', '锁定中', '조준 중'],
  'UNLOCKED': ['DESBLOQUEADA', 'DESBLOQUEADA', 'ОТКРЫТО', '已解锁', '잠금 해제'],
  'Finish 1st to unlock': ['Chegue em 1º para abrir', 'Llega 1.º para abrir', 'Приди первым, чтобы открыть', '夺得第一即可解锁', '1위로 들어오면 열린다:'],
  'No answer yet. Your result is kept here and sent again.': [
    'Ainda sem resposta. Seu resultado fica guardado aqui e será enviado de novo.', 'Aún no hay respuesta. Tu resultado queda guardado aquí y se enviará de nuevo.', 'Ответа пока нет. Твой результат хранится здесь и уйдёт снова.', '还没有回应。你的成绩已保存在此，会再次发送。', '아직 응답이 없다. 결과는 여기 저장되고 다시 전송된다.',
  ],
  'A race of yours does not count:': ['Uma corrida sua não conta:', 'Una carrera tuya no cuenta:', 'Одна из твоих гонок не засчитана:', '你有一场比赛不计入成绩：', '집계되지 않은 레이스가 있다:'],
  'race under review': ['corrida em análise', 'carrera en revisión', 'гонка на проверке', '比赛审核中', '레이스 검토 중'],
  'Share to claim': ['Compartilhe para resgatar', 'Comparte para cobrar', 'Поделись, чтобы забрать', '分享即可领取', '공유하고 받기'],
};
