/*
 * Steps through the sections of a course and answers what the current one contributes. MoveNext
 * turns each section into a CursorData through the given function, and the Has properties read
 * that data for the checkers. Begin or a new iterator puts the cursor before the first section, so
 * MoveNext has to come before any reading.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Walks a course's sections once; before the first and behind the last one everything reads as nothing.</summary>
public sealed class DataIterator(
    CourseRecord? course_data,
    InspectionDataSet? inspection_data_set,
    Func<CourseSection, CursorData>? get_cursor_data_func
)
{
    private int m_current_index = -1;
    private CursorData m_current_data;

    public bool IsValidCursor { get; private set; }
    public InspectionDataSet? InspectionSet => inspection_data_set;
    /// <summary>
    /// Handed out without the cursor test and kept after the last step, so ask the matching Has
    /// property before using a value from it.
    /// </summary>
    public CursorData Current => m_current_data;
    public int CurrentID => IsValidCursor ? m_current_data.SectionID : 0;
    /// <summary>
    /// The 0 read outside the course is also the value of Up and Left, so it says nothing by
    /// itself.
    /// </summary>
    public int CurrentDirection => IsValidCursor ? m_current_data.Direction : 0;
    public int TotalSectionCount => IsValidCursor ? course_data!.sectionList.Count : 0;

    /// <summary>
    /// Jumps and banks are no plain straights here, even if they have straight points. The variant
    /// for jumps accepts both but refuses waves: a section with 1 straight point and a landing
    /// point of 3 fails here and passes there.
    /// </summary>
    public bool HasStraightData => IsValidCursor && m_current_data is { StraightPoint: > 0, LandingPoint: <= 0, BankEffect: 0 };
    public bool HasStraightDataForJump => IsValidCursor && m_current_data is { StraightPoint: > 0, WaveEffect: 0 };
    public bool HasJumpData => IsValidCursor && m_current_data.LandingPoint > 0;
    public bool HasBankData => IsValidCursor && m_current_data.BankEffect != 0;
    public bool HasWaveData => IsValidCursor && m_current_data.WaveEffect != 0;
    public bool HasUphillData => IsValidCursor && m_current_data.UphillPoint > 0;
    public bool HasCornerData => IsValidCursor && m_current_data.CornerAngle > 0;
    public bool HasKeepData => IsValidCursor && m_current_data.KeepPoint > 0;
    public bool HasRainData => HasEffect(DataDefine.CourseEffect.Rain);
    public bool HasSnowData => HasEffect(DataDefine.CourseEffect.Snow);
    public bool HasWindData => IsValidCursor && m_current_data.WindEffect != 0;
    public bool HasOffroadData => IsValidCursor && m_current_data.OffroadEffect != 0;
    public bool HasDigitalData => IsValidCursor && m_current_data.DigitalEffect != 0;
    public bool HasMachineDurabilityData => IsValidCursor && m_current_data.MachineDurabilityPoint > 0;

    /// <summary>
    /// Reads the course, not the section. It holds a single effect, so rain and snow can't both be
    /// true.
    /// </summary>
    private bool HasEffect(DataDefine.CourseEffect effect) => IsValidCursor && course_data!.effect == (int)effect;

    public void Begin() => (m_current_data, m_current_index, IsValidCursor) = (default, -1, false);

    public bool MoveNext()
    {
        m_current_index++;
        // A missing course or section list counts as 0 sections, so the walk ends at once. After
        // the end, further calls keep returning false until Begin.
        IsValidCursor =
            inspection_data_set is not null && get_cursor_data_func is not null && m_current_index < (course_data?.sectionList?.Count ?? 0);
        if (IsValidCursor)
            m_current_data = get_cursor_data_func!(course_data!.sectionList![m_current_index]);
        return IsValidCursor;
    }
}
