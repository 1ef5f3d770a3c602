// What each set of files under assets/ held when the site was built. A release fills this in; until then every address carries the build.

export const HASHES: Readonly<Record<string, string | undefined>> = {};
