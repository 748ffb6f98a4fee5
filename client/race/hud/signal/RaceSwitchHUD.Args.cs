/*
 * Carries what RaceSwitchHUD is opened with; references may be null, and what depends on them is
 * then left out.
 */
namespace Tavrin.Client.Race;

public sealed partial class RaceSwitchHUD
{
    public sealed class SceneArgs
    {
        public RaceManager? Manager;

        /// <summary>The player's own machine on its lane.</summary>
        public GameObject? Machine;
        public FadeTrigger? FadeTrigger;
        public int TargetLaneNo;
        public bool IsTutorial;
        public Action? OnFinished;
    }
}
