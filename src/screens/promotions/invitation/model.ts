/** What the box over catalogue and records is for. */
export type ModelData =
  | { modelStuatus: 'exchange'; rewardId: string }
  | { modelStuatus: 'edit'; log_id: string }
  | { modelStuatus: 'goods'; log_id: string }
  | { modelStuatus: 'logistics'; logistName: string; logistCode: string };
