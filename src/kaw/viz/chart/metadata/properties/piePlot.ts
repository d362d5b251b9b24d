import textStyle from './textStyle.ts';

/** Without a colour of its own, a text takes that of the highlighted slice. */
function centreText(fontSize: string, fontWeight: string) {
  return { visible: true, style: { ...textStyle(fontSize, fontWeight), color: null } };
}

/** The defaults of pies, and what donuts have besides. */
const piePlot = {
  pie: {
    /** The radius is a share of the plot's smaller side, and counts once it is set. */
    plotArea: { radius: 0.4, alignment: { vertical: 'top' } },
  },
  donut: {
    plotArea: {
      innerRadiusRatio: 0.6,
      highlight: {
        centerName: centreText('12px', 'normal'),
        centerValue: centreText('14px', 'bold'),
      },
    },
  },
};

export default piePlot;
