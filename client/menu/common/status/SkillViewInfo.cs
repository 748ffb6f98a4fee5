using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>A named skill and the parameter that is good enough for it.</summary>
public sealed record SkillViewInfo(SkillMaster SkillMaster, StatusViewInfo StatusViewInfo);
