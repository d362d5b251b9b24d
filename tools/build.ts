/**
 * Writes dist/: the start-up scripts, the runtime in one file, the resources of each library, the types
 * of the bridge, and the licences of what others have made.
 *
 * `npm run build` takes these options, behind "--":
 * - `--readable` keeps each module as the text of its source, so that stack traces tell its file and
 *   line. Only the loader's own lines are those of runtime.js.
 * - `--to <folder>` writes to another folder.
 * - `--if-changed` leaves a build as it is that is newer than all that it was made of.
 */
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { transformSync } from 'esbuild';
import { bundleBootUnit, OLDEST_ENGINES } from './bootUnits.ts';
import {
  assignFiles,
  bundleName,
  filesOnDemand,
  isSplitOff,
  PAGES,
  pathsOf,
  RUNTIME,
  refuseUndeclaredImports,
  splitFiles,
} from './filesOnDemand.ts';
import { refuseUpwardImports } from './layers.ts';
import { licences } from './licences.ts';
import { compileModule, type Definition, findSources, isTypesOnly } from './modules.ts';
import { findModulesOfCards } from './modulesOfCards.ts';
import { compilePackage } from './packages.ts';
import { styleSheetOf, styleSheetOfFile, THEMES, THEMES_FOLDER } from './styleSheets.ts';

const options = {
  readable: { type: 'boolean', default: false },
  to: { type: 'string', default: join(import.meta.dirname, '../dist') },
  'if-changed': { type: 'boolean', default: false },
} as const;
const { readable: isReadable, to, 'if-changed': needsChange } = parseArgs({ options }).values;

const root = join(import.meta.dirname, '..');
const dist = resolve(to);

if (needsChange && isNewer(join(dist, 'runtime.js'), ['src', 'tools', 'package-lock.json'])) {
  process.exit();
}

/** What the configuration consists of; it has to be there before anything else is taken in. */
const configuration = [
  'kaw/base/strings/_camelize',
  'kaw/base/config/GlobalConfigurationProvider',
  'kaw/ui/core/config/BootstrapConfigurationProvider',
  'kaw/ui/base/config/URLConfigurationProvider',
  'kaw/ui/base/config/MetaConfigurationProvider',
  'kaw/base/config/_Configuration',
];

/** Modules that others look up without loading them, so they have run when the bundle has. */
const ready = ['kaw/ui/Device', 'kaw/ui/core/Core', 'kaw/ui/core/Lib'];

const sources = findSources();
refuseUpwardImports(sources);

const definitions = compileAll();
const order = inDependencyOrder(definitions);
const first = new Set(inDependencyOrder(definitions, configuration));
const rest = order.filter((definition) => !first.has(definition));
const fileOf = assignFiles(order, filesOnDemand);
refuseUndeclaredImports(order, filesOnDemand);

rmSync(dist, { recursive: true, force: true });
for (const unit of ['preboot-android', 'preboot-ios', 'finalizejscore']) {
  write(`boot/${unit}.js`, bootScript(`${unit}.ts`));
}
write('resources/kaw/viz/zt5/controls/chartWorker.js', bootScript('chartWorker.ts'));
write('resources/kaw/ui/thirdparty/layeredLayoutWorker.js', bootScript('layeredLayoutWorker.ts'));
write(
  'resources/kaw/ui/integration/thirdparty/webcomponents/bundle.esm.js',
  bootScript('webComponents/index.ts'),
);
copyData();
writeStyleSheets();
copyDeclarations();
write('licences.txt', licences());

// first as if cards ran everything, then by what they have run
writeCode(new Set(fileOf.values()));
const ofCards = inDependencyOrder(definitions, await findModulesOfCards(dist));
writeCode(splitFiles(fileOf, new Set(ofCards.map(({ name }) => name))));

/** The runtime comes at last: where it is, all is. */
function writeCode(files: Set<string>): void {
  for (const file of files) {
    if (file !== RUNTIME) {
      writeFileOnDemand(file);
    }
  }
  write('runtime.js', minify(runtimeText()));
}

/** A folder changes too when one of its files goes. */
function isNewer(file: string, sources: string[]): boolean {
  const paths = sources
    .map((source) => join(root, source))
    .flatMap((path) => [
      path,
      ...(statSync(path).isDirectory()
        ? readdirSync(path, { recursive: true, encoding: 'utf8' }).map((name) => join(path, name))
        : []),
    ]);
  const built = statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  return paths.every((path) => statSync(path).mtimeMs < built);
}

/**
 * The body of a function of `window` and `globalThis`. Its own modules are there before the debug
 * settings are: those leave out what libraries bring along, and the runtime has no other copy. A page,
 * which runs it as a script, has the modules of pages fetched meanwhile.
 */
function runtimeText(): string {
  const bundles = [...pathsOf(filesOnDemand)].map(([path, file]) => [path, bundleName(file)]);
  const splitOff = [...new Set(fileOf.values())].filter(isSplitOff).map((file) => {
    return [bundleName(file), membersOf(file).map(({ name }) => name)];
  });
  return `
window["kaw-ui-optimized"] = true;
window["kaw-ui-debug-no-reboot"] = true;
try {
${bootScript('loader/index.ts')}
${bootScript('autoconfig.ts', 'autoconfig')}
autoconfig.begin();
${[...first].map(configurationCall).join('\n')}
${preloadCall(membersOf(RUNTIME), 'runtime')}
kaw.ui.loader.config({
  bundles: ${JSON.stringify(Object.fromEntries(bundles))},
  bundledModules: ${JSON.stringify(Object.fromEntries(splitOff))}
});
autoconfig.configure({ compatVersion: "edge" });
${ready.map((name) => `kaw.ui.requireSync(${JSON.stringify(name)});`).join('\n')}
if (document.currentScript && !kaw.ui.loader.config().debugSources) {
  kaw.ui.require([${JSON.stringify(bundleName(PAGES))}], null, () => kaw.ui.loader._.forgetFailures("kaw/"));
}
} catch (error) {
  if (error.name !== "Restart") throw error;
}
`;
}

function membersOf(file: string): Definition[] {
  return rest.filter(({ name }) => fileOf.get(name) === file);
}

/** Runs the definition at once, with the `define` that only the configuration sees. */
function configurationCall(definition: Definition): string {
  return isReadable
    ? `(0, eval)(${JSON.stringify(scriptOf(definition, 'define'))});`
    : `define(${argumentsOf(definition)});`;
}

/** The debug mode leaves such a file out and asks for each module, so any of them links the style sheet. */
function writeFileOnDemand(file: string): void {
  const members = membersOf(file);
  const isPackage = !filesOnDemand[file] && !isSplitOff(file);
  const group = isPackage ? file : bundleName(file);
  const styleSheetLink = linkStyleSheet(file);

  write(
    `resources/${group}.js`,
    minify(
      isPackage
        ? members.map((definition) => scriptOf(definition)).join('\n')
        : preloadCall(members, group) + styleSheetLink,
    ),
  );
  for (const definition of members) {
    write(`resources/${definition.name}-dbg.js`, scriptOf(definition) + styleSheetLink);
  }
}

function preloadCall(members: Definition[], group: string): string {
  const places = new Map(members.map(({ name }, place): [string, number] => [name, place]));
  const entries = members.map((definition) => {
    const { name, dependencies, factory } = definition;
    const numbered = dependencies.map((dependency) => places.get(dependency) ?? dependency);
    const content = isReadable
      ? JSON.stringify(scriptOf(definition))
      : `[${JSON.stringify(numbered)}, ${factory}]`;
    return `${JSON.stringify(`${name}.js`)}: ${content}`;
  });
  const data = [...entries, ...manifestsOf(members)];
  return `kaw.ui.require.preload({\n${data.join(',\n')}\n}, ${JSON.stringify(group)});`;
}

/** The manifests of the libraries among the modules, so that nobody has to request them. */
function manifestsOf(members: Definition[]): string[] {
  return members
    .map(({ name }) => name.replace(/[^/]*$/, 'manifest.json'))
    .filter((path, index) => members[index].name.endsWith('/library') && existsSync(sourceOf(path)))
    .map((path) => {
      const manifest = JSON.parse(readFileSync(sourceOf(path), 'utf8'));
      return `${JSON.stringify(path)}: ${JSON.stringify(JSON.stringify(manifest))}`;
    });
}

function sourceOf(path: string): string {
  return join(root, 'src', path);
}

/** A module as a script of its own, whose lines are those of its source. */
function scriptOf(definition: Definition, define = 'kaw.ui.define'): string {
  return `${define}(${argumentsOf(definition)});\n//# sourceURL=${definition.name}.ts`;
}

function argumentsOf({ name, dependencies, factory }: Definition): string {
  return `${JSON.stringify(name)}, ${JSON.stringify(dependencies)}, ${factory}`;
}

/**
 * Short names for imports and locals shorten the start. The body is read as a script, whose top level
 * keeps its names, so that stack traces still tell classes and functions.
 */
function withShortLocals(definition: Definition): Definition {
  const [, names, body, end] = /^function \((.*?)\) \{(.*)(\nreturn .*?)$/s.exec(
    definition.factory,
  )!;
  const imports = names.split(', ').filter(Boolean);
  const define = Object.fromEntries(imports.map((name, index) => [name, `$${index}`]));
  const { code } = transformSync(body, { minifyIdentifiers: true, define });
  return { ...definition, factory: `function (${Object.values(define)}) {${code}${end}` };
}

function compileAll(): Map<string, Definition> {
  const all = new Map<string, Definition>();

  for (const source of sources) {
    if (!isTypesOnly(source)) {
      all.set(source.name, compileModule(source));
    }
  }
  for (const { dependencies } of [...all.values()]) {
    for (const name of dependencies.filter((dependency) => !dependency.startsWith('kaw/'))) {
      addPackage(name, all);
    }
  }
  return isReadable ? all : new Map([...all].map(([name, one]) => [name, withShortLocals(one)]));
}

function addPackage(name: string, all: Map<string, Definition>): void {
  if (!all.has(name)) {
    const definition = compilePackage(name);
    all.set(name, definition);
    definition.dependencies.forEach((other) => {
      addPackage(other, all);
    });
  }
}

/**
 * What the given modules need, and they themselves, each behind all that it needs. A cycle would
 * leave one of its modules without the value of another while it declares its class.
 */
function inDependencyOrder(
  all: Map<string, Definition>,
  names: Iterable<string> = all.keys(),
): Definition[] {
  const done = new Set<Definition>();
  const path: string[] = [];

  const visit = (name: string) => {
    const definition = all.get(name);
    if (!definition) {
      throw new Error(`${path.at(-1) ?? 'The build'} needs ${name}, which does not exist`);
    }
    if (path.includes(name)) {
      const cycle = [...path.slice(path.indexOf(name)), name];
      throw new Error(`Import cycle: ${cycle.join(' -> ')}`);
    }
    if (!done.has(definition)) {
      path.push(name);
      definition.dependencies.forEach(visit);
      path.pop();
      done.add(definition);
    }
  };
  for (const name of names) {
    visit(name);
  }
  return [...done];
}

function bootScript(unit: string, globalName?: string): string {
  return bundleBootUnit(unit, { minifyWhitespace: !isReadable, globalName });
}

/**
 * Names stay: members that begin with "_" are data that others read. Only a class whose static block is
 * lowered gets a "_" before its own `name`; what it is called is in its metadata. Texts are escaped to
 * ASCII, since one sign beyond Latin-1 doubles the memory that a whole script takes.
 */
function minify(code: string): string {
  if (isReadable) {
    return code;
  }
  return transformSync(code, {
    minifyWhitespace: true,
    minifySyntax: true,
    target: OLDEST_ENGINES,
  }).code;
}

function copyData(): void {
  const sources = join(root, 'src/kaw');

  for (const path of readdirSync(sources, { recursive: true, encoding: 'utf8' })) {
    if (/\.[^./]+$/.test(path) && !/\.(ts|css)$/.test(path)) {
      cpSync(join(sources, path), join(dist, 'resources/kaw', path));
    }
  }
}

function writeStyleSheets(): void {
  for (const theme of THEMES) {
    writeStyleSheet(`${THEMES_FOLDER}/${theme}`, styleSheetOf(theme));
  }
}

function writeStyleSheet(folder: string, text: string): void {
  write(`resources/${folder}/library.css`, text);
  write(`resources/${folder}/library-RTL.css`, text);
}

/** Writes the style sheet that a file on demand brings; answers the call that links it. */
function linkStyleSheet(file: string): string {
  const sheets = THEMES.map((theme) => [theme, styleSheetOfFile(file, theme)] as const);

  for (const [theme, text] of sheets) {
    if (text) {
      writeStyleSheet(`${file}/themes/${theme}`, text);
    }
  }
  const manager = 'kaw.ui.requireSync("kaw/ui/core/theming/ThemeManager")';
  return sheets.some(([, text]) => text)
    ? `\n${manager}.include(${JSON.stringify(file.replaceAll('/', '.'))});`
    : '';
}

/** These files hold types alone and import nothing, so they are declarations as they stand. */
function copyDeclarations(): void {
  cpSync(sourceOf('kaw/bridge/contract.ts'), join(dist, 'types/bridge.d.ts'));
  cpSync(sourceOf('kaw/bridge/resolvedCard.ts'), join(dist, 'types/resolvedCard.d.ts'));
  cpSync(sourceOf('boot/adapter/nativeHost.ts'), join(dist, 'types/nativeHost.d.ts'));
}

function write(path: string, text: string): void {
  const file = join(dist, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}
