using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What has been chosen so far travels from screen to screen.
public sealed partial class UgcCreateRace
{
    /// <summary>A race in the making.</summary>
    public sealed class CreateRaceInfo
    {
        public enum TestRunResult
        {
            Succeeded,
            Failed,
            Error,
        }

        public string RaceName { get; set; } = "";
        public string RaceDesription { get; set; } = "";

        /// <summary>Place in the list of the station's races; not the slot's number.</summary>
        public int RaceIndex { get; set; }
        public CourseRecord? Course { get; set; }

        /// <summary>0 = no rule, like the others.</summary>
        public int RegulationGroupIdBody { get; set; }
        public int RegulationGroupIdMotor { get; set; }
        public int RegulationGroupIdChassis { get; set; }
        public int RegulationGroupIdRoller { get; set; }
        public int RegulationGroupIdBodySkill { get; set; }
        public int RegulationGroupIdAwakeningSkill { get; set; }
        public TestRunResult FlagSuccessTestRun { get; set; }

        /// <summary>The owner has been told of it.</summary>
        public bool KnowsTestRun { get; set; }

        /// <summary>The garage slot of the machine that has run the test.</summary>
        public int MachineSlot { get; set; }
        public ApiTavrinResponseUgcRegulationList? RegulationList { get; set; }

        public RaceRegulationGroup? RegulationGroupBody => Find(RegulationList?.regulationBodyList, RegulationGroupIdBody);
        public RaceRegulationGroup? RegulationGroupMotor => Find(RegulationList?.regulationMotorList, RegulationGroupIdMotor);
        public RaceRegulationGroup? RegulationGroupChassis => Find(RegulationList?.regulationChassisList, RegulationGroupIdChassis);
        public RaceRegulationGroup? RegulationGroupRoller => Find(RegulationList?.regulationRollerList, RegulationGroupIdRoller);
        public RaceRegulationGroup? RegulationGroupBodySkill => Find(RegulationList?.regulationBodySkillList, RegulationGroupIdBodySkill);
        public RaceRegulationGroup? RegulationGroupAwakeningSkill =>
            Find(RegulationList?.regulationAwakeningSkillList, RegulationGroupIdAwakeningSkill);
        public bool HasPartsRules =>
            RegulationGroupIdBody > 0 || RegulationGroupIdMotor > 0 || RegulationGroupIdChassis > 0 || RegulationGroupIdRoller > 0;
        public bool HasEffectRules => RegulationGroupIdBodySkill > 0 || RegulationGroupIdAwakeningSkill > 0;

        private static RaceRegulationGroup? Find(List<RaceRegulationGroup>? groups, int id) =>
            groups?.Find(group => group.raceRegulationGroupId == id);
    }

    /// <summary>An event in the making, on a race that stands.</summary>
    public sealed class CreateEventInfo
    {
        public string EventName { get; set; } = "";
        public string EventDesription { get; set; } = "";

        /// <summary>Which of the plan's fees the owner pays.</summary>
        public int FeeIndex { get; set; }
        public UgcTimeAttackPlan? Plan { get; set; }
        public UgcRaceInfo? RaceInfo { get; set; }

        /// <summary>0 = none was chosen yet.</summary>
        public uint StartAt { get; set; }
        public UgcTimeAttack? TimeAttack { get; set; }
        public List<RaceRegulationDetail>? RegulationDetails { get; set; }
        public List<RaceRegulationEffect>? RegulationEffects { get; set; }
    }
}
