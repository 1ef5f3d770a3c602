// What the database has learned since its tables were first made. Each statement runs once on every database, in this
// order; its place in the list is its number, so a new one goes to the end and none is ever changed or taken out.
// The last release's servers work on for minutes beside the new ones: a new column has a default or may be null, and
// nothing that they read goes away. A whole new table needs no line here: its family makes it.
export const CHANGES: string[] = [
  // Who has paid, and the payouts' turn: not before `look_at`, and of gifts those with the greatest `weight` first.
  'alter table payments add column account text',
  'create index payments_by_account on payments (account)',
  'alter table payouts add column look_at bigint not null default 0',
  'alter table payouts add column sent_at bigint',
  'alter table payouts add column gift text',
  'alter table payouts add column weight bigint not null default 0',
  'create index payouts_given on payouts (gift, sent_at)',
  ...['style', 'affiliates', 'referral', 'share'].map((gift) => `update payouts set gift = '${gift}' where paid = 0 and memo like '${gift} %'`),
  // When a race for an entry was last asked for.
  'alter table solo_entries add column issued_at bigint',
  // Bytes that were left in the mail drop up to this answer, itself included.
  'alter table wallet_replies add column last_byte bigint not null default 0',
  'create index wallet_replies_by_size on wallet_replies (last_byte)',
  // How much each player says at a table.
  'alter table stake_chat add column said_by text',
  'alter table stake_chat add column said_at bigint',
  // Until when a seat waits for its entry.
  'alter table stake_seats add column free_at bigint',
  // When a payout opened its receiver's token account; and the gifts that wait until theirs is there.
  'alter table payouts add column opened_at bigint',
  'create index payouts_opened on payouts (opened_at)',
  'create index payouts_later on payouts (gift, look_at)',
  // Whose picture it is.
  'create index profiles_by_photo on profiles (photo)',
  'create index sponsor_orders_by_art on sponsor_orders (art)',
  // The rules of a table's race. Servers that don't know of them have the 20th.
  'alter table stake_tables add column rules bigint not null default 20',
];
