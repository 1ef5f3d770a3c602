// The countries that a player can race for, by their two-letter codes.
export const PAISES = [
  'BR', 'US', 'PT', 'ES', 'AR', 'MX', 'CO', 'CL', 'PE', 'VE', 'GB', 'DE', 'FR', 'IT', 'NL', 'PL', 'RU', 'UA', 'TR',
  'JP', 'KR', 'CN', 'TW', 'HK', 'SG', 'ID', 'PH', 'VN', 'TH', 'IN', 'CA', 'AU', 'NZ', 'ZA', 'NG', 'AE', 'IL',
] as const;
