/*
 * Plays a sound while a finger pulls a list, chosen by how far the finger moved since the last
 * call. UpdateListFlickSe takes the list's position on each call and passes the finger's movement
 * to Pulled. A still list or a lifted finger ends the pull and allows the next sound.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

public sealed partial class MenuPitboxManager
{
    /// <summary>The sound of a list under a quick finger: once for each pull.</summary>
    public sealed class ListFlickSe
    {
        private const float ListFlickSeLittle = 10,
            ListFlickSeMiddle = 50,
            ListFlickSeStrong = 100;

        private float m_prev_vertical_normalize_position;
        private Vector2? m_prev_input_position;
        private Vector2 m_prev_input_dir;
        private bool m_flag_play_se_flick;
        private long m_unixtime_play_se_flick;

        public void UpdateListFlickSe(float list_position)
        {
            bool has_moved = list_position != m_prev_vertical_normalize_position;
            m_prev_vertical_normalize_position = list_position;
            if (!has_moved || !CommonInput.IsInput(0))
            {
                m_prev_input_position = null;
                m_flag_play_se_flick = false;
                return;
            }
            Vector2 now = CommonInput.GetPosition(0);
            // The first call of a pull has nothing to measure from and only stores the position.
            if (m_prev_input_position is { } before)
                Pulled(now - before, TimeUtility.GetNowUnixTime());
            m_prev_input_position = now;
        }

        private void Pulled(Vector2 movement, long now)
        {
            // The product is zero or less when the vertical direction turned or one of the
            // movements had no Y. That allows another sound without lifting the finger, but only
            // once the clock is more than 1 past the last sound.
            if (m_prev_input_dir.Y * movement.Y <= 0 && now - m_unixtime_play_se_flick > 1)
                m_flag_play_se_flick = false;
            float length = movement.Length();
            if (!m_flag_play_se_flick && length > ListFlickSeLittle)
            {
                // A movement of 60 plays middle; exactly 100 is still middle, and exactly 10 plays
                // nothing.
                SoundUtility.PlayMenuSE(
                    length > ListFlickSeStrong ? OutGame_SE.List_Flick_strong
                    : length > ListFlickSeMiddle ? OutGame_SE.List_Flick_middle
                    : OutGame_SE.List_Flick_little
                );
                m_flag_play_se_flick = true;
                m_unixtime_play_se_flick = now;
            }
            m_prev_input_dir = movement;
        }
    }
}
