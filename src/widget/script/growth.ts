/** Server paths whose replies change when the user earns growth points. */
export const growthPaths = ['My/taskCenter', 'My/growthCenter'] as const;
