/*
 * Writes the mapped texts as side data beside the labels and leaves the values themselves
 * untouched. Each item of the info list is matched to the sets by name, and its mappings are then
 * looked up by label.
 */
import type { InfoRow } from '../datasetTypes.ts';
import type { InfoListProcessor } from './InfoRegistry.ts';
import Infos from './Infos.ts';

/** Texts in place of labels. A label that is mapped to itself has its own text again. */
const customLabel: InfoListProcessor = {
  type: 'customlabel',

  process({ info }, value) {
    if (!Array.isArray(info) || !value.analysisAxis) {
      return;
    }
    const sets: { name: string; values: unknown[]; infos?: unknown[] }[] = [
      ...Infos.labelSets(value),
      ...Infos.measureSets(value),
    ];

    for (const item of info) {
      for (const set of sets.filter(({ name }) => name === item?.name)) {
        const infos = (set.infos ?? Array.from(set.values, () => undefined)) as InfoRow;

        for (const [position, label] of set.values.entries()) {
          // The own-property test keeps a label such as "constructor" from finding an inherited
          // member.
          const mapping =
            Object.hasOwn(item.infoMappings ?? {}, String(label)) &&
            item.infoMappings[String(label)];
          if (mapping) {
            // Label "A" mapped to the string "A" writes undefined, which takes out an earlier
            // text.
            const isOwnText = mapping.type === 'string' && mapping.val === label;
            Infos.write(infos, position, this.type, isOwnText ? undefined : mapping);
          }
        }
        if (infos.some(Boolean)) {
          set.infos = infos;
        }
      }
    }
  },
};

export default customLabel;
