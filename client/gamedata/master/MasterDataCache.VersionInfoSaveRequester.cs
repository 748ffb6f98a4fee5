using System.Collections;

namespace Tavrin.Client.GameData;

public sealed partial class MasterDataCache
{
    /// <summary>Locks input until what it answers is disposed; the game above gives it.</summary>
    internal static Func<IDisposable>? HoldInput { get; set; }

    /// <summary>
    /// Writes the list of versions a second after the last table was saved. Until then the player can't touch anything, so the
    /// second is a real one: it passes also while the game's time stands still.
    /// </summary>
    private sealed class VersionInfoSaveRequester
    {
        private const float WaitTime = 1;

        private readonly MasterDataCache m_parent;
        private readonly IDisposable? m_touch_cover = HoldInput?.Invoke();
        private readonly Routine m_routine;
        private float m_wait_time = WaitTime;

        public VersionInfoSaveRequester(MasterDataCache parent)
        {
            m_parent = parent;
            m_routine = App.Current.Routines.Start(Wait());
        }

        public void ResetWaitTime() => m_wait_time = WaitTime;

        public static void Abort(ref VersionInfoSaveRequester? requester)
        {
            requester?.Stop();
            requester = null;
        }

        private IEnumerator Wait()
        {
            while (m_wait_time > 0)
            {
                yield return null;
                m_wait_time -= App.Current.Clock.UnscaledDelta;
            }
            m_parent.m_local_cache_version_info = new VersionInfo(m_parent.m_latest_version_info);
            App.Current.Background.Follow(
                FileIO.WriteFileObjectPathAsync(FileIO.CreateFilePath(CACHE_FILE_NAME), m_parent.m_local_cache_version_info)
            );
            m_parent.m_version_info_write_requester = null;
            m_touch_cover?.Dispose();
        }

        private void Stop()
        {
            m_routine.Stop();
            m_touch_cover?.Dispose();
        }
    }
}
