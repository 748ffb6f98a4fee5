using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>One race parameter of a part or machine as the menus show it: base, corrections, rank.</summary>
public sealed class StatusViewInfo
{
    public ItemRaceParamUnitsMaster ItemRaceParamUnits = new();
    public float Num;

    /// <summary>Customize slots, dress-ups and style level.</summary>
    public float Correction;
    public int RaceParamRank = 10;
    public int EvaluationAxisId = -1;
    public bool isRollerAngle;

    /// <summary>One a slot of the body's skills; none for parts.</summary>
    public List<float>? BodySkillCorrection;

    public float CorrectionNum => Num + Correction;
    public float BodySkillCorrectionNum => Num + Correction + (BodySkillCorrection?.Sum() ?? 0);
    public float ShapeNum => shapeCalc(Num);
    public float ShapeCorrection => shapeCalc(Correction);
    public float ShapeCorrectionNum => shapeCalc(CorrectionNum);
    public float ShapeBodySkillCorrectionNum => shapeCalc(BodySkillCorrectionNum);

    /// <summary>As steps from the value without skills to that with all, so that what is shown adds up.</summary>
    public float[] ShapeBodySkillCorrection =>
        [.. (BodySkillCorrection ?? []).Select((_, i) => ShapeWithSkills(i + 1) - ShapeWithSkills(i))];
    public string NumViewText => decimalPoint(ShapeNum);
    public string CorrectionViewText => decimalPoint(ShapeCorrection);
    public string CorrectionNumViewText => decimalPoint(ShapeCorrectionNum);
    public string BodySkillCorrectionNumViewText => decimalPoint(ShapeBodySkillCorrectionNum);
    public string[] BodySkillCorrectionViewText => [.. ShapeBodySkillCorrection.Select(decimalPoint)];

    private float ShapeWithSkills(int count) => shapeCalc(CorrectionNum + BodySkillCorrection!.Take(count).Sum());

    /// <summary>In the unit that players read, cut to its decimals: never rounded up to something the machine doesn't have.</summary>
    private float shapeCalc(float value)
    {
        if (ItemRaceParamUnits.div < 1 || !float.IsFinite(value) || Math.Abs(value) > 1e20f)
            return value;
        decimal power = 1;
        for (int i = 0; i < ItemRaceParamUnits.decimalPoint; i++)
            power *= 10;
        return (float)(Math.Truncate((decimal)value / ItemRaceParamUnits.div * power) / power);
    }

    private string decimalPoint(float value) => value.ToString("N" + Math.Max(0, ItemRaceParamUnits.decimalPoint));
}
