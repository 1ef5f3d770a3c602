// Built into the page before the title's buttons: they stand where they will be while the game is still on the line.
import { standsUpright } from '../screens/title/stands-upright.ts';
import { lieDownEarly } from '../screens/turned-page/lie-down.ts';
import { element, noticeTouch } from '../ui/page.ts';

noticeTouch();
lieDownEarly();
const title = element('s-title');
title.classList.toggle('upright', standsUpright(title));
