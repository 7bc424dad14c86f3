/** A merchant's score. It is 0 or missing while there are no reviews. */
export const formatScore = (score?: number | string) => (Number(score) > 0 ? Number(score).toFixed(1) : '暂无评分');
