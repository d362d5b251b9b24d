/** The groups in which requests wait: how each is sent, and which ones the model takes by default. */
import _Helper from '../lib/_Helper.ts';
import type { SubmitMode } from '../lib/requestor/RequestGroups.ts';

/** For groups of the application. */
export type GroupProperties = Record<string, { submit: 'API' | 'Auto' | 'Direct' }>;

interface GroupSettings {
  groupId?: string;
  updateGroupId?: string;
  groupProperties?: GroupProperties;
}

const MODES = ['API', 'Auto', 'Direct'];

export class Groups {
  readonly sGroupId: string;
  readonly sUpdateGroupId: string;
  readonly mGroupProperties: GroupProperties;

  constructor({ groupId, updateGroupId, groupProperties = {} }: GroupSettings) {
    for (const [id, properties] of Object.entries(groupProperties)) {
      _Helper.checkGroupId(id, true);
      // Null or undefined properties yield no name at all, so they end in the error below and not
      // in a failing `Object.keys`.
      const [name, ...others] = Object.keys(properties ?? {});
      if (name !== 'submit' || others.length > 0 || !MODES.includes(properties.submit)) {
        throw new Error(
          `Unsupported properties of group '${id}': ${JSON.stringify(properties)}; only 'submit' is known, with one of ${MODES.join(', ')}`,
        );
      }
    }
    _Helper.checkGroupId(groupId);
    _Helper.checkGroupId(updateGroupId);

    // The two built-in groups come after the spread, so an entry of the application with the same
    // name cannot replace them.
    this.mGroupProperties = {
      ...groupProperties,
      $auto: { submit: 'Auto' },
      $direct: { submit: 'Direct' },
    };
    this.sGroupId = groupId ?? '$auto';
    // Changes go with the reads unless told otherwise: with only `groupId: 'a'` both are 'a', with
    // neither both are '$auto'.
    this.sUpdateGroupId = updateGroupId ?? this.sGroupId;
  }

  /**
   * Fixed names are decided before the table is asked: '$auto.x' is 'Auto' without being declared.
   * An application group that was not declared counts as 'API', so it waits for an explicit
   * submit.
   */
  getProperty(groupId: string, name: string): SubmitMode {
    if (name !== 'submit') {
      throw new Error(`Unsupported group property: '${name}'`);
    }
    if (groupId === '$single') {
      return 'Single';
    }
    if (groupId.startsWith('$auto.')) {
      return 'Auto';
    }
    // `hasOwn` keeps a group called 'constructor' from finding what every object inherits.
    return Object.hasOwn(this.mGroupProperties, groupId)
      ? this.mGroupProperties[groupId]!.submit
      : 'API';
  }

  /** Throws for a group that has no batch to send or to take back. */
  checkBatchGroupId(groupId: string): void {
    _Helper.checkGroupId(groupId);
    if (this.getProperty(groupId, 'submit') === 'Direct') {
      throw new Error(`Group ID does not use batch requests: ${groupId}`);
    }
  }
}
export default Groups;
