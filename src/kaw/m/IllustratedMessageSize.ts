import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** How large the picture of an illustrated message is. Auto goes by the room that it has. */
const IllustratedMessageSize = enumOf('Auto', 'Base', 'Dot', 'Spot', 'Dialog', 'Scene');

DataType.registerEnum('kaw.m.IllustratedMessageSize', IllustratedMessageSize);

export default IllustratedMessageSize;
