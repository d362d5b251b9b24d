import type { Box } from '../../../ui/dom/Geometry.ts';
import type { ModuleRecord } from '../../framework/chartmodel/graphicRecords.ts';
import GeometryUtils from '../../framework/common/util/GeometryUtils.ts';
import Picture from './Picture.ts';

/** Selectors under the chart's root. */
export interface ModuleParts {
  /** All that it finds make up the module's extent. */
  bound: string;
  title: string;
  body?: string;
}

const LOCAL_REFERENCE = /^url\(\s*#([\w-]+)\s*\)$/;

/** What titles, legends and axes have in common: a box, a title and a body. */
function moduleRecord(picture: Picture, name: string, parts: ModuleParts): ModuleRecord {
  const bounds = picture.findAll(parts.bound).map((bound) => picture.boxOf(bound));
  const record = Picture.record(name, GeometryUtils.union(bounds));
  const title = record.visible ? picture.find(parts.title) : undefined;
  const body = parts.body ? picture.find(parts.body) : undefined;

  return {
    ...record,
    title: {
      ...Picture.record(`${name}.title`, picture.boxOf(title)),
      displayText: Picture.textOf(title),
    },
    ...(parts.body && {
      body: {
        ...Picture.record(`${name}.axisBody`, body && shownBoxOf(picture, body)),
        visible: !!body && record.visible,
      },
    }),
  };
}

/** A body that scrolls is as large as the shape that cuts it. */
function shownBoxOf(picture: Picture, body: SVGGraphicsElement): Box {
  const id = LOCAL_REFERENCE.exec(body.getAttribute('clip-path') ?? '')?.[1];
  const shape = id ? picture.find(`[id="${id}"] > *`) : undefined;
  return picture.boxOf(shape ?? body, body);
}

export default moduleRecord;
