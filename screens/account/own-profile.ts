// The player's own page: who they are, what they have won, whom they invite. Without a profile it makes one.
import { PAISES } from '../../protocol/countries.ts';
import { download } from '../../ui/download.ts';
import { count } from '../../ui/format.ts';
import { whileOff } from '../../ui/focus.ts';
import { h, type Child } from '../../ui/h.ts';
import { isTouch } from '../../ui/page.ts';
import { desenhar } from '../../ui/qr.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { bandeira, paisProvavel } from '../boards/countries.ts';
import { ico } from '../boards/icons.ts';
import { deedButton, face, panel, walletLine } from '../boards/pieces.ts';
import { linkField, shareButtons } from '../boards/share.ts';
import { figures } from './figures.ts';
import { heldProfile, type HeldProfile } from './held-profile.ts';
import { dizer, noticeLine } from './notice.ts';
import { playerLink } from './ref.ts';
import { criar, lerFoto, salvarFoto, trocar } from './writes.ts';

/** Pixels of the code; it is shown at half of them. */
const CODE = 360;

export function paint(): Child {
  const profile = heldProfile();
  if (!playerAddress()) return nobody();
  if (!profile) return h('p', { class: 'ui-empty' }, '…');
  return profile.nick ? own(profile) : creation(profile);
}

const nobody = (): HTMLElement => {
  const make = globalThis.ZNK_CRIAR_CARTEIRA;
  const free = make && h('a', { class: 'free', href: make, target: '_blank', rel: 'noopener noreferrer' }, T('NO WALLET YET? CREATE ONE FREE'), ' →');
  return panel('pessoas', 'Connect your wallet to create your driver profile.', null, [deedButton('connect', null, 'CONNECT WALLET', 'main'), free]);
};

/** Sends a form by itself. */
const sends = (send: (form: HTMLFormElement) => void) => (event: Event): void => {
  event.preventDefault();
  send(event.target as HTMLFormElement);
};

const valueOf = (form: HTMLFormElement, name: string): string => String(new FormData(form).get(name) ?? '');

/** The licence fills in as the player types. */
function creation(profile: HeldProfile): HTMLElement {
  const nick = h('input', {
    class: 'ui-field', name: 'nick', maxlength: 16, placeholder: T('your nickname'), 'aria-label': T('your nickname'),
    spellcheck: 'false', autocomplete: 'off', autocapitalize: 'off', autofocus: !isTouch(),
  });
  const guess = paisProvavel();
  const option = (code: string): HTMLElement => h('option', { value: code, selected: code === guess }, `${bandeira(code)} ${code}`);
  const country = h('select', { class: 'ui-field', name: 'pais', 'aria-label': T('Country of origin') }, h('option', { value: '' }, T('Country of origin')), [...PAISES].sort().map(option));
  const licence = h('section', { class: 'ui-panel gloss licence' });
  const fillIn = (): void => {
    const known = { nick: nick.value.trim(), pais: country.value };
    licence.replaceChildren(
      h('div', { class: 'me' }, face(known)),
      h('div', null, h('h2', { class: 'ui-name' }, h('span', null, bandeira(known.pais)), ' ', known.nick || '?'), h('p', null, walletLine(profile.wallet, 'ui-btn small'))),
    );
  };
  fillIn();
  // A repaint puts back what was typed before.
  queueMicrotask(fillIn);
  const create = h('button', { class: 'ui-btn main' }, T('CREATE PROFILE'));
  const submit = sends((form) => void whileOff([create], () => criar(valueOf(form, 'nick'), valueOf(form, 'pais'))));
  return h(
    'form',
    {
      class: 'card nova',
      on: {
        submit,
        input() {
          fillIn();
          dizer();
        },
      },
    },
    licence,
    h(
      'section',
      null,
      h('h2', null, T('CREATE YOUR DRIVER')),
      h('p', null, T('Your nickname and flag go on the global rankings and on every $MUZZO race, in place of the character.')),
      h('div', { class: 'fields' }, nick, country),
      noticeLine(),
      h('p', { class: 'note' }, `${T('3 to 16 characters: letters, numbers, _ and -.')} `, h('b', null, T('The nickname is permanent: changing it later burns 1,000,000 $MUZZO.'))),
      h('div', { class: 'ends' }, create, deedButton('disconnect', null, 'DISCONNECT')),
    ),
  );
}

/** One form: Enter in any of its fields asks for the new nickname. */
function own(profile: HeldProfile): HTMLElement {
  const { wallet, nick, pais, foto, criadoEm } = profile;
  const change = ({ target }: Event): void => {
    const input = target as HTMLInputElement;
    const [file] = input.files ?? [];
    if (file) void lerFoto(file);
    // The same file again is a choice too.
    input.value = '';
  };
  const chooser = h('input', { type: 'file', accept: 'image/png,image/jpeg,image/webp', hidden: true, on: { change } });
  const submit = sends((form) => trocar(valueOf(form, 'novo')));
  return h(
    'form',
    { class: 'card', on: { submit } },
    h(
      'section',
      { class: 'ui-panel gloss licence' },
      h('button', { type: 'button', class: 'me', title: T('change photo'), 'aria-label': T('change photo'), on: { click: () => chooser.click() } }, face(profile), h('span', null, T('PHOTO'))),
      chooser,
      h(
        'div',
        null,
        h('h2', { class: 'ui-name' }, h('span', null, bandeira(pais)), ' ', nick),
        h('p', null, walletLine(wallet, 'ui-btn small'), ' ', foto && h('button', { type: 'button', class: 'ui-btn small bare', on: { click: () => void salvarFoto(null) } }, T('REMOVE PHOTO'))),
        criadoEm && since(criadoEm),
      ),
    ),
    figures(profile),
    invite(profile),
    rename(profile),
  );
}

export const since = (time: number | string): HTMLElement => h('p', { class: 'ui-label' }, `${T('since')} ${new Date(time).toLocaleDateString()}`);

function invite({ indicacao }: HeldProfile): HTMLElement {
  const link = playerLink();
  const bonus = wholeTokens(indicacao.bonusRaw);
  const code = h('canvas', { role: 'img', 'aria-label': link });
  desenhar(code, link, { px: CODE });
  const counters: [string, string][] = [
    [count(indicacao.total), 'INVITED'],
    [count(indicacao.aguardando), 'WAITING RACE'],
    [count(indicacao.pagas), 'PAID OUT'],
    [wholeTokens(indicacao.ganhoRaw), '$MUZZO EARNED'],
  ];
  return h(
    'section',
    { class: 'ui-panel earn' },
    h('h3', { class: 'ui-head' }, T('INVITE & EARN'), h('span', null, h('b', null, bonus), ' $MUZZO')),
    h('div', { class: 'qr' }, code, h('button', { type: 'button', class: 'ui-btn small', on: { click: () => code.toBlob((picture) => download(picture, 'zinko-virez-oviv-qr.png')) } }, ico('baixar'), T('DOWNLOAD QR'))),
    h(
      'div',
      null,
      h('h4', null, `${T('Earn')} `, h('b', null, bonus), ` $MUZZO ${T('per friend')}`),
      h(
        'p',
        null,
        T('When someone creates a profile through your link and completes their first $MUZZO race, the bonus lands in your wallet automatically.'),
        ' ',
        T('If your wallet holds no $MUZZO yet, this can take hours. It comes sooner once it does.'),
      ),
      linkField(link, 'INVITE & EARN'),
      shareButtons(['mais'], { link: playerLink }),
      h('dl', null, counters.map(([value, label]) => h('div', null, h('dd', null, value), h('dt', null, T(label))))),
    ),
  );
}

function rename({ trocaRaw, nick }: HeldProfile): HTMLElement {
  const field = h('input', {
    class: 'ui-field', name: 'novo', maxlength: 16, placeholder: T('new nickname'), 'aria-label': T('new nickname'),
    spellcheck: 'false', autocomplete: 'off', autocapitalize: 'off',
  });
  // A repaint puts back what was typed before; once it is the player's name it is done with.
  queueMicrotask(() => {
    if (field.value.trim() === nick) field.value = '';
  });
  const worth = globalThis.ZNK_PRECO?.entre(Number(trocaRaw)) ?? '';
  return h(
    'section',
    { class: 'rename' },
    h('h3', { class: 'ui-head' }, T('CHANGE NICKNAME')),
    h(
      'div',
      { class: 'link' },
      field,
      h('button', { class: 'ui-btn harm' }, ico('fogo'), T('BURN 1M')),
    ),
    h('p', { class: 'note' }, `${T('Changing your nickname burns')} `, h('b', null, `${wholeTokens(trocaRaw)} $MUZZO`), `${worth} ${T('forever. Your wins and stats stay with you.')}`),
  );
}
