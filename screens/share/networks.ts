// Where players post: six networks, and the address that opens each with the post ready to go.
import { settings } from '../../ui/settings.ts';

export interface Network {
  id: string;
  label: string;
  color: string;
  /** Its sign, on a square of 24. */
  sign: string;
  address(text: string, link: string): string;
  /** It takes no text by an address: the text is copied, and pasted by the player. */
  copia?: boolean;
}

const query = (values: Record<string, string>): string =>
  `?${Object.entries(values).map(([key, value]) => `${key}=${encodeURIComponent(value)}`).join('&')}`;

export const REDES: readonly Network[] = [
  {
    id: 'x',
    label: 'X',
    color: '#000000',
    sign: 'M3 3h5.6l4.3 5.9L18.1 3h2.6l-6.6 7.6L21.4 21h-5.6l-4.8-6.5L5.3 21H2.7l7.1-8.2ZM6.5 4.8l10.2 14.4h1.6L8 4.8Z',
    address: (text, url) => `${settings.x}intent/post${query({ text, url })}`,
  },
  {
    id: 'telegram',
    label: 'TELEGRAM',
    color: '#229ED9',
    sign: 'M21.8 3.6 2.6 11c-1 .4-1 1.7.1 2l4.8 1.5 1.8 5.8c.3.9 1.4 1.1 2 .4l2.6-2.6 4.9 3.6c.7.5 1.7.1 1.9-.7L23 4.8c.2-.9-.5-1.5-1.2-1.2ZM9 14.2l9.4-6.9-7.6 8.1-.4 3.2Z',
    address: (text, url) => `${settings.telegram}share/url${query({ url, text })}`,
  },
  {
    id: 'whatsapp',
    label: 'WHATSAPP',
    color: '#25D366',
    sign: 'M12 2a10 10 0 0 0-8.6 15.1L2 22l5-1.3A10 10 0 1 0 12 2ZM8.3 7c.4 0 .6 0 .8.5l.8 1.9c.1.2 0 .4-.1.6l-.8 1c.8 1.5 2 2.6 3.6 3.3l1-1.2c.2-.2.4-.2.6-.1l1.9.9c.3.1.4.3.3.6-.1 1.5-1.4 2.4-2.7 2.3C9.8 16.4 7 12.5 6.7 10c-.2-1.4.5-2.7 1.6-3Z',
    address: (text, url) => `${settings.whatsapp}${query({ text: `${text} ${url}` })}`,
  },
  {
    id: 'facebook',
    label: 'FACEBOOK',
    color: '#1877F2',
    sign: 'M22 12a10 10 0 1 0-11.6 9.9v-7H7.9V12h2.5V9.8c0-2.5 1.5-3.9 3.8-3.9 1.1 0 2.2.2 2.2.2v2.5h-1.2c-1.2 0-1.6.8-1.6 1.5V12h2.7l-.4 2.9h-2.3v7A10 10 0 0 0 22 12Z',
    address: (_, u) => `${settings.facebook}sharer/sharer.php${query({ u })}`,
  },
  {
    id: 'reddit',
    label: 'REDDIT',
    color: '#FF4500',
    sign: 'M22 12.3a2.2 2.2 0 0 0-3.7-1.5 11 11 0 0 0-5.4-1.7l1-4.3 2.9.6a1.6 1.6 0 1 0 .3-1.3l-3.8-.8-1.3 5.8a11 11 0 0 0-5.9 1.7 2.2 2.2 0 1 0-2.3 3.6C3.8 18 7.5 20.5 12 20.5s8.2-2.5 8.2-6.1A2.2 2.2 0 0 0 22 12.3ZM8.5 12a1.5 1.5 0 1 1 0 3 1.5 1.5 0 0 1 0-3Zm7 0a1.5 1.5 0 1 1 0 3 1.5 1.5 0 0 1 0-3ZM12 18.6c-1.6 0-3-.5-3.7-1.3l.8-.7c.6.6 1.7 1 2.9 1s2.3-.4 2.9-1l.8.7c-.7.8-2.1 1.3-3.7 1.3Z',
    address: (title, url) => `${settings.reddit}submit${query({ url, title })}`,
  },
  {
    id: 'instagram',
    label: 'INSTAGRAM',
    color: '#E1306C',
    sign: 'M7 2h10a5 5 0 0 1 5 5v10a5 5 0 0 1-5 5H7a5 5 0 0 1-5-5V7a5 5 0 0 1 5-5Zm0 2a3 3 0 0 0-3 3v10a3 3 0 0 0 3 3h10a3 3 0 0 0 3-3V7a3 3 0 0 0-3-3Zm5 3a5 5 0 1 1 0 10 5 5 0 0 1 0-10Zm0 2a3 3 0 1 0 0 6 3 3 0 0 0 0-6Zm5.3-3.5a1.2 1.2 0 1 1 0 2.4 1.2 1.2 0 0 1 0-2.4Z',
    address: () => settings.instagram,
    copia: true,
  },
];
