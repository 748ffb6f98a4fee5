namespace Tavrin.Protocol.Definitions;

/// <summary>Assessment of a race parameter.</summary>
public static class RaceParamAssessmentType
{
    public const int ASSESSMENT_TYPE_GOOD = 1;
    public const int ASSESSMENT_TYPE_BAD = 2;
}
