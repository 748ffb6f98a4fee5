using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The motions over a piece: "l", four digits of what happens, then the lane.</summary>
public sealed partial class Section
{
    private const int LaneBits = 3;
    private Dictionary<int, AnimationClip> m_clip_dictionary = [];

    /// <summary>The same as a number: names are read once, and nothing is put together during a race.</summary>
    private static int KeyOf(long status, int lane_no) => (int)status << LaneBits | lane_no;

    private void ReadClips()
    {
        if (GetComponent<Animator>() is not { } animator)
            return;
        animator.Enabled = false;
        m_clip_dictionary = [];
        foreach (AnimationClip clip in animator.Clips)
            if (
                clip.Name.Length == 6
                && clip.Name[0] == 'l'
                && int.TryParse(clip.Name.AsSpan(1, 4), System.Globalization.NumberStyles.HexNumber, null, out int status)
            )
                m_clip_dictionary[KeyOf(status, clip.Name[5] - '0')] = clip;
    }

    private AnimationClip? FindClip(long status, int lane_no) => m_clip_dictionary.GetValueOrDefault(KeyOf(status, lane_no));

    /// <summary>The motion for a passage; without one of its own a passage takes the plain way, or the plain way out.</summary>
    public AnimationClip? GetAnimationClip(int lane_no, SectionRecord section_record, bool is_grounding)
    {
        const long COURSE_OUT = (long)SectionStatusFlag.COURSE_OUT,
            LANDING = (long)SectionStatusFlag.LANDING,
            IN_AIR = (long)SectionStatusFlag.IN_AIR;
        const long ALTERNATE = (long)SectionStatusFlag.ALTERNATE,
            BOUNCE_UP = (long)SectionStatusFlag.BOUNCE_UP;
        long status = section_record.status,
            flags = RaceUtility.GetSectionStatusForNormalAction(status);
        if ((status & LANDING) != 0 && (status & IN_AIR) != 0)
            flags &= ~IN_AIR;
        if (is_grounding || (status & BOUNCE_UP) != 0)
            flags &= ~LANDING;

        AnimationClip? clip = FindClip(flags, lane_no);
        if (clip is null && (flags & IN_AIR) != 0)
            clip = FindClip(flags &= ~IN_AIR, lane_no);
        if (clip is null && (flags & ALTERNATE) != 0)
            clip = FindClip(flags &= ~ALTERNATE, lane_no);
        if (clip is not null || flags == 0)
            return clip;
        if (RaceUtility.IsCourseOut(flags) && !RaceUtility.IsLapBehind(flags))
            clip = FindClip(COURSE_OUT, lane_no);
        return clip ?? FindClip(0, lane_no);
    }
}
