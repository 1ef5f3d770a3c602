// The picture that goes with an invitation: the game's art, the link as a code, and who invites.
import { desenhar } from '../../ui/qr.ts';
import { heldProfile } from '../account/held-profile.ts';

/** Pixels, as networks show link previews. */
const [WIDTH, HEIGHT] = [1200, 630];
const ART = 'assets/share/afiliados.jpg';
const GOLD = '#FFC53D';

/** Null when its art cannot be had. */
export async function imagemAfiliado(link: string): Promise<Blob | null> {
  const art = new Image();
  art.src = ART;
  try {
    await art.decode();
  } catch {
    return null;
  }
  await document.fonts.load('700 22px "Chakra Petch"').catch(() => {});
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: WIDTH, height: HEIGHT });
  const g = canvas.getContext('2d')!;
  g.drawImage(art, 0, 0, WIDTH, HEIGHT);

  g.beginPath();
  if (g.roundRect) g.roundRect(930, 330, 220, 250, 18);
  else g.rect(930, 330, 220, 250);
  g.fillStyle = 'rgba(10, 8, 18, 0.9)';
  g.fill();
  g.strokeStyle = GOLD;
  g.lineWidth = 3;
  g.stroke();

  const code = document.createElement('canvas');
  desenhar(code, link, { px: 300 });
  g.imageSmoothingEnabled = false;
  g.drawImage(code, 950, 346, 180, 180);

  const nick = heldProfile()?.nick;
  g.fillStyle = GOLD;
  g.font = 'bold 22px "Chakra Petch", sans-serif';
  g.textAlign = 'center';
  g.fillText(nick ? `@${nick}`.slice(0, 16) : 'SCAN TO PLAY', 1040, 556);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/png'));
}
