// Installs the packages that package-lock.json names, unless just these are there already, whoever
// installed them: npm keeps a record of what it has put into node_modules. `npm start` and `npm test`
// begin with it.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const root = join(import.meta.dirname, '..');
const record = join(root, 'node_modules/.package-lock.json');

if (!existsSync(record) || !isUpToDate()) {
  const install = ['ci', '--include=dev', '--no-audit', '--no-fund'];
  execFileSync('npm', install, { cwd: root, stdio: 'inherit' });
}

function isUpToDate() {
  const installed = readPackages(record);
  const { '': _project, ...wanted } = readPackages(join(root, 'package-lock.json'));

  // optional packages are those of other systems
  return Object.entries(wanted).every(([path, { integrity, optional }]) =>
    path in installed ? installed[path].integrity === integrity : optional,
  );
}

function readPackages(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages;
}
