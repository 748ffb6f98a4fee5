namespace Tavrin.Protocol.Definitions;

/// <summary>Body skills: slot count, main slot, empty skill id, tradition status.</summary>
public static class BodySkill
{
    public const int MAX_SLOT = 2;
    public const int MAIN_SLOT = 0;
    public const int EMPTY_BODY_SKILL_ID = 0;
    public const int BODY_SKILL_STATUS_NOT_TRADITION = 0;
    public const int BODY_SKILL_STATUS_TRADITIONED = 1;
}
