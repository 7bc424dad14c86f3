/** The dialog's task and the reward it is about. */
export type RewardDialogData =
  | { modelStuatus: 'exchange'; rewardId: string }
  | { modelStuatus: 'edit'; log_id: string }
  | { modelStuatus: 'goods'; log_id: string }
  | { modelStuatus: 'logistics'; logistName: string; logistCode: string };
