// Runs one tool of this folder, `node tools/run.mjs NAME …`: installs the packages
// that are missing, bundles tools/NAME.ts and imports it.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  fail(`Node.js 20.19 or newer is needed, this is ${process.versions.node}.`);
}

process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));
const name = process.argv[2];
if (!existsSync(`tools/${name}.ts`)) {
  // A tool's first line begins with how it is called, a helper's with what it is.
  const tools = readdirSync('tools', { recursive: true }).filter((file) => file.endsWith('.ts') && readFileSync(`tools/${file}`, 'utf8').startsWith('// `n'));
  fail(`Name one of these tools: ${tools.map((file) => file.slice(0, -3)).sort().join(', ')}.`);
}

const installed = 'node_modules/.package-lock.json';
// Somebody may have installed what a server needs, and no more.
if (!existsSync(installed) || !existsSync('node_modules/esbuild') || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs) {
  console.error('Installing packages …');
  const npm = spawnSync('npm', ['ci', '--include=dev', '--no-fund', '--no-audit', '--loglevel=error'], {
    stdio: ['ignore', 2, 2],
    shell: process.platform === 'win32',
  });
  if (npm.status !== 0) fail('npm could not install the packages; its message stands above.');
}

const cache = 'node_modules/.cache/tools';
const outfile = `${cache}/${name}-${process.pid}.mjs`;
// Whoever was ended by a key press could not clear away its own.
for (const [folder, owned] of [[cache, /-(\d+)(\.mjs)?$/], ['.', /^dist\.next-(\d+)$/]]) {
  for (const file of existsSync(folder) ? readdirSync(folder) : []) {
    const owner = owned.exec(file)?.[1];
    if (owner && !isRunning(Number(owner))) rmSync(`${folder}/${file}`, { recursive: true, force: true });
  }
}
process.on('exit', () => rmSync(outfile, { force: true }));
try {
  const { build } = await import('esbuild');
  await build({ entryPoints: [`tools/${name}.ts`], outfile, ...JSON.parse(readFileSync('tools/tool-build.json', 'utf8')) });
  process.setSourceMapsEnabled(true);
  process.argv.splice(1, 2, outfile);
  await import(pathToFileURL(outfile).href);
} catch (error) {
  if (!/no space left/.test(error?.message)) throw error;
  fail('The disk is full: nothing can be built until there is room.');
}

function fail(message) {
  console.error(message);
  process.exit(1);
}

function isRunning(id) {
  try {
    return process.kill(id, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}
