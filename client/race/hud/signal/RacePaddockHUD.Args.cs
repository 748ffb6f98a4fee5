/*
 * Holds what a caller passes to open the introduction: the kind of scene, its racers, the fade and
 * what follows.
 */
namespace Tavrin.Client.Race;

public sealed partial class RacePaddockHUD
{
    public enum SceneType : byte
    {
        ENTRY,
        PADDOCK,
    }

    public enum AppendSceneType : byte
    {
        NONE,
        TUTORIAL_1,
        TUTORIAL_2,
    }

    public sealed class SceneArgs
    {
        /// <summary>
        /// Decides which list is read: ENTRY takes EntryData, PADDOCK takes PaddockData. If that
        /// one is null, no plates appear and the scene goes straight to its closing wait.
        /// </summary>
        public SceneType Type = SceneType.PADDOCK;
        public string RaceName = "";
        public ForEntryList? EntryData;
        public ForPaddock? PaddockData;
        public FadeTrigger? FadeTrigger;

        /// <summary>What is told when the list stands; usually nothing.</summary>
        public List<string>? AdventureText;
        public AppendSceneType AppendType;
        public Action? OnFinished;
    }

    public sealed class ForEntryList
    {
        public List<EntryData> Entries = [];
    }

    public sealed class ForPaddock
    {
        public RaceManager? Manager;

        /// <summary>In the order in which they are introduced.</summary>
        public List<MachineData> Machines = [];
    }
}
