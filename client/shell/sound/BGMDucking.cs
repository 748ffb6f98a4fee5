/*
 * Plays a menu cue chosen by the ducking type and remembers its slot until End or destruction
 * stops it. Callers of the static pair keep that handle themselves.
 */
namespace Tavrin.Client.Shell;

/// <summary>Lowers the music while a special cue plays. Begin and End may be bound to events of scenes and animations.</summary>
public sealed class BGMDucking : Component
{
    public enum kDuckingType
    {
        Normal = 0,
        FullMute = 1,
    }

    private const int INVALID_HANDLE = -1;

    [SceneData]
    private kDuckingType m_ducking_type;
    private int m_ducking_handle = INVALID_HANDLE;

    public kDuckingType DuckingType
    {
        get => m_ducking_type;
        set => m_ducking_type = value;
    }

    public static int BeginDucking(kDuckingType type) =>
        type switch
        {
            kDuckingType.Normal => SoundStock.PlayMenuSE(OutGame_SE.BGM_Ducking_for_Story),
            kDuckingType.FullMute => SoundStock.PlayMenuSE(OutGame_SE.BGM_Ducking_to_0_Vol),
            _ => INVALID_HANDLE,
        };

    public static void EndDucking(int handle)
    {
        // A cue that never started has nothing to stop; others get the player's release of 0.12
        // seconds.
        if (handle != INVALID_HANDLE)
            SoundStock.StopMenuSE(handle, immediately: false);
    }

    public void Begin()
    {
        // A second Begin keeps the running cue, so one End suffices. After a failed start the
        // handle is still -1 and Begin tries again.
        if (m_ducking_handle == INVALID_HANDLE)
            m_ducking_handle = BeginDucking(m_ducking_type);
    }

    public void End()
    {
        EndDucking(m_ducking_handle);
        m_ducking_handle = INVALID_HANDLE;
    }

    protected override void OnDestroyed() => End();
}
