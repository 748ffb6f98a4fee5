using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceStartHUD
{
    public sealed class SceneArgs
    {
        /// <summary>The server's entry of this race; without one nothing is reported.</summary>
        public RaceEntry? EntryData;

        /// <summary>Seconds from the hold to the signal.</summary>
        public float ChangeTime = 3;
        public RaceManager? Manager;
        public int TargetLane;

        /// <summary>A race of others: the machine on the target lane isn't the player's.</summary>
        public bool IsSpectator;

        /// <summary>0 outside the first races of a new player.</summary>
        public int RaceTutorialID;
        public string RaceName = "";
        public int LapCount;
        public FadeTrigger? FadeTrigger;
        public bool IsReplay,
            IsAsyncMode,
            IsTutorial;
        public Action? OnFinished;
    }

    public sealed class FinishArgs
    {
        /// <summary>Milliseconds that the own machine starts late.</summary>
        public int Value;

        /// <summary>The server doesn't know of the start: there is no result to ask for.</summary>
        public bool IsError;
    }
}
