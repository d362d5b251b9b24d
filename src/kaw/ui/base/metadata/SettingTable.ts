import type { SettingInfo } from './SettingInfo.ts';

type Infos<Info> = Record<string, Info>;

/**
 * The settings of one kind (the properties, say) that a class has: its own and those of its base
 * classes. Hidden settings are found only where they are asked for.
 */
export class SettingTable<Info extends SettingInfo> {
  declare own: Infos<Info>;
  declare parent: SettingTable<Info> | undefined;
  declare _withHidden: Infos<Info> | undefined;
  declare _public: Infos<Info> | undefined;

  constructor(parent: SettingTable<Info> | undefined) {
    this.own = emptyMap();
    this.parent = parent;
    this._withHidden = undefined;
    this._public = undefined;
  }

  add(info: Info): void {
    this.own[info.name] = info;
    this._withHidden = undefined;
    this._public = undefined;
  }

  /** Base classes come first, each in the order of its declaration. */
  get withHidden(): Infos<Info> {
    return (this._withHidden ??= collect([this.parent?.withHidden, this.own]));
  }

  get public(): Infos<Info> {
    return (this._public ??= collect([this.withHidden], (info) => !info.isHidden()));
  }
}
export default SettingTable;

/** Names come from outside too, and "constructor" is none that every map has. */
function emptyMap<Info>(): Infos<Info> {
  return Object.create(null);
}

function collect<Info>(
  maps: (Infos<Info> | undefined)[],
  accept: (info: Info) => boolean = () => true,
): Infos<Info> {
  const all = emptyMap<Info>();
  for (const map of maps) {
    for (const name in map) {
      if (accept(map[name])) {
        all[name] = map[name];
      }
    }
  }
  return all;
}
