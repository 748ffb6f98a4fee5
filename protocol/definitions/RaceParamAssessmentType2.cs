namespace Tavrin.Protocol.Definitions;

/// <summary>Second assessment of a race parameter.</summary>
public static class RaceParamAssessmentType2
{
    public const int ASSESSMENT_TYPE_2_GOOD = 1;
    public const int ASSESSMENT_TYPE_2_BAD = 2;
}
