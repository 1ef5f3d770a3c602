// The box on the stake screen that invites to bring others, and says who brought this player.
import { LANGUAGES } from '../../i18n/languages.ts';
import { copyText } from '../../ui/clipboard.ts';
import { curto } from '../../ui/format.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { element, onClick } from '../../ui/page.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { solana } from '../../wallet/solana-config.ts';
import { onProfile } from './held-profile.ts';
import { playerLink, ref } from './ref.ts';
import styles from './refbox.css' with { type: 'text' };

/**
 * `broughtBy` cuts the translated sentence at exactly `<b>%s</b>`, so a translation has to keep
 * that marker unchanged. Without it the name would land after the whole sentence.
 */
const REFERRED = 'You came through the link of <b>%s</b>. Whoever brought you is paid when you complete your first $MUZZO race.';
const RULE =
  '%n $MUZZO per referral, paid automatically to your wallet when they create a profile through your link and complete their first $MUZZO race. One level only; referring yourself does not count. QR and share buttons in your PROFILE.';

wear(styles);
// Nobody pays for friends where there is no server.
element('refbox').hidden = solana.SERVER === '';
// The link hangs on both wallet and profile, since a nickname takes the place of the address in
// it. Either change repaints the box.
onWalletChange(refreshRef);
onProfile(refreshRef);
globalThis.ZNK_I18N?.aoTrocar(refreshRef);
onClick('ref-copy', () => void copy());

/**
 * Works everything out anew from the wallet, the profile and the stored referral, so it may run at
 * any time and in any order.
 */
export function refreshRef(): void {
  // Grouped as the chosen language does it: 10000 becomes 10,000 under an English tag.
  const bonus = ref.BONUS.toLocaleString(LANGUAGES[globalThis.ZNK_I18N?.idioma() ?? 'en'].tag);
  const link = playerAddress() ? playerLink() : '';
  const { ref: referrer, used } = ref.status();
  const field = element<HTMLInputElement>('ref-link');
  element('ref-bonus').textContent = bonus;
  field.value = link;
  field.placeholder = link ? '' : T('connect your wallet to generate your link');
  element<HTMLButtonElement>('ref-copy').disabled = !link;
  // A referral outranks the link: a referred player without a wallet reads YOU WERE REFERRED, not
  // NO WALLET.
  const tag = referrer ? (used ? 'REFERRAL USED' : 'YOU WERE REFERRED') : link ? 'YOUR LINK' : 'NO WALLET';
  element('ref-state').textContent = T(tag);
  fill(element('ref-note'), referrer && h('p', null, broughtBy(referrer)), h('p', null, T(RULE).replace('%n', bonus)));
}

function broughtBy(referrer: string): Child {
  const [before, after] = T(REFERRED).split('<b>%s</b>');
  return [before, h('b', null, ref.isAddress(referrer) ? curto(referrer) : referrer), after];
}

async function copy(): Promise<void> {
  const field = element<HTMLInputElement>('ref-link');
  if (!field.value) return;
  // Selected before the attempt, so that the text is ready to be copied by hand if `copyText`
  // fails.
  field.select();
  toast(T((await copyText(field.value)) ? 'LINK COPIED' : 'copy it manually'));
}
