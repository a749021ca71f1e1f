import { BarChartComponent } from './bar-chart.component';
import { DonutChartComponent } from './donut-chart.component';
import { LegendRowComponent } from './legend-row.component';
import { LineChartComponent } from './line-chart.component';
import { ProgressRingComponent } from './progress-ring.component';

/** For the `imports` of a component with charts. */
export const PlaCharts = [
  BarChartComponent,
  DonutChartComponent,
  LegendRowComponent,
  LineChartComponent,
  ProgressRingComponent,
] as const;
