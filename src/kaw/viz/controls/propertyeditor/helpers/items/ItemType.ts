/**
 * Names the kinds of entries by which property items are told apart.
 */
const ItemType = {
  Type_Boolean: 'boolean',
  Type_Font: 'font',
  Type_Separator: 'separator',
  Text_Alignment: 'alignment',
  Text_Format: 'format',
} as const;

export default ItemType;
