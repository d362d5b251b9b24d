import ObjectUtils from '../../common/util/ObjectUtils.ts';
import customLabel from './customLabel.ts';
import InfoRegistry, { type InfoListProcessor } from './InfoRegistry.ts';
import Infos from './Infos.ts';

/** Values for the labels of named dimensions and the cells of named measures, in place of all earlier. */
const additionalData: InfoListProcessor = {
  type: 'additionalData',

  process(entry, value, dimensions, measures) {
    const items: unknown = entry.info === undefined ? [] : ObjectUtils.clone(entry.info);
    if (!Object.hasOwn(entry, 'info') || !Array.isArray(items)) {
      return;
    }
    const writers = [
      ...dimensions.map(({ name, index, location }) => ({
        name,
        write: (infos: unknown[]) =>
          Infos.writeLabels(value.analysisAxis![index].data[location], this.type, infos),
      })),
      ...measures.map(({ name, index, location }) => ({
        name,
        write: (infos: unknown[]) =>
          Infos.writeMeasure(value.measureValuesGroup![index].data[location], this.type, infos),
      })),
    ];

    for (const { write } of writers) {
      write([]);
    }
    for (const item of items) {
      if (Array.isArray(item?.infoValues)) {
        writers.find(({ name }) => name === item.name)?.write(item.infoValues);
      }
    }
  },
};

const CrosstableHandler = new InfoRegistry(additionalData, customLabel);

export default CrosstableHandler;
