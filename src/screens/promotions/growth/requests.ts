/**
 * Describes what the growth centre and the task centre exchange with the server. The calls are
 * merged into the shared UserService interface, which lets the compiler check their parameters and
 * replies. These types don't exist at run time, so a reply of another form isn't noticed here.
 */
interface PrivilegeGroup {
  type_name: string;
  open_num: number;
  num: number;
  data: { name: string; growth: number; /** 0: not open to the user. */ open: number }[];
}
export interface Task {
  ico: string;
  task_name: string;
  task_bamboo: number;
  task_growth: number;
  /** 0: not done yet. */ is_complete: number;
}
export interface TaskGroup {
  name: string;
  list: Task[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/growthCenter'(sent: { userGuid: string }): {
      data: {
        nowNum: number;
        growNum: number;
        growName: string;
        nextGrow: string;
        beyond: string;
        isMember: number;
        rights: PrivilegeGroup[];
        growLog: { ym: string; sum: number }[];
      };
    };
    'My/taskCenter'(sent: { userGuid: string }): {
      /**
       * One reply carries the check-in state, both totals and the tasks, so a single request can
       * refresh them together.
       */
      data: { is_sign: number; count_sign: number; growth: number; bamboo: number; list: TaskGroup[] };
    };
    'My/sign'(sent: { userGuid: string }): { data: { bnum: number; gnum: number } };
  }
}
