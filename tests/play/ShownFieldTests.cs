using System.Reflection;
using System.Reflection.Emit;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Racing;
using Tavrin.Server;

namespace Tavrin.Tests.Play;

/// <summary>A field that screens read and that the server never fills shows a nought for ever.</summary>
public sealed class ShownFieldTests
{
    private const BindingFlags All =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Here nought is the truth: there is no such sale, price, lock, limit, notice, weather or wait.</summary>
    private static readonly string[] s_none =
    [
        "ApiTavrinResponseChatStationFetch.remainTimeMinute",
        "ApiTavrinResponseRacePreResult.retryAfter",
        "ApiTavrinResponseRacePreResult.waitPollingMilliSecond",
        "ApiTavrinResponseSeasonInfo.informationEventId",
        "ApiTavrinResponseUrlUrlJson.closeChatTime",
        "ApiTavrinResponseUrlUrlJson.noticeTime",
        "ApiTavrinResponseUserInfo.statusFlag",
        "Badge.priority",
        "BodySkillUpDownFlag.flag",
        "Course.effect",
        "Customize.defaultExecLimit",
        "Customize.execLimit",
        "Item.lockQuantity",
        "LoginBonus.periodDisplayFlag",
        "MissionCampaign.isNew",
        "RaceWorldMap.costForceUse",
        "RaceWorldMap.costItemId",
        "RaceWorldMap.informationEventId",
        "RaceWorldRule.ruleValue",
        "StorageItem.limitedTime",
        "StorageItem.lockQuantity",
        "UserCupPlan.isSale",
        "UserCupPlan.saleRemainTimeMinute",
    ];

    [Fact]
    public void The_server_fills_what_the_client_shows()
    {
        HashSet<FieldInfo> sent = Reachable(typeof(ApiTavrinResponse)),
            received = Reachable(typeof(ApiTavrinRequest));
        (HashSet<FieldInfo> read, HashSet<FieldInfo> told) = Uses(typeof(MenuScreen).Assembly);
        (_, HashSet<FieldInfo> filled) = Uses(typeof(GameServer).Assembly, typeof(Track).Assembly);
        // What the player's device has sent comes back as it was.
        filled.UnionWith(told.Where(received.Contains));
        HashSet<Type?> made = [.. filled.Select(field => field.DeclaringType)];
        string[] empty =
        [
            .. read.Where(field => sent.Contains(field) && field.FieldType.IsPrimitive && made.Contains(field.DeclaringType))
                .Except(filled)
                .Select(field => $"{field.DeclaringType!.Name}.{field.Name}"),
        ];
        Assert.Empty(empty.Except(s_none));
        Assert.Empty(s_none.Except(empty)); // filled by now, or shown no more
    }

    /// <summary>The fields of all records of a kind, and of whatever stands in them.</summary>
    private static HashSet<FieldInfo> Reachable(Type kind)
    {
        HashSet<FieldInfo> fields = [];
        HashSet<Type> seen = [];
        Stack<Type> open = new(kind.Assembly.GetTypes().Where(type => type.IsSubclassOf(kind)));
        while (open.TryPop(out Type? type))
        {
            if (type.IsGenericType)
                foreach (Type part in type.GetGenericArguments())
                    open.Push(part);
            if (type.Assembly != kind.Assembly || !seen.Add(type))
                continue;
            foreach (FieldInfo field in type.GetFields(All))
            {
                fields.Add(field);
                open.Push(field.FieldType);
            }
        }
        return fields;
    }

    /// <summary>Fields of records that code reads, and those that it writes.</summary>
    private static (HashSet<FieldInfo> Read, HashSet<FieldInfo> Written) Uses(params Assembly[] code)
    {
        HashSet<FieldInfo> read = [],
            written = [];
        foreach (MethodBase method in code.SelectMany(UsedMethods.MethodsOf))
        foreach ((OpCode op, int token) in UsedMethods.Read(method))
        {
            if (op.OperandType != OperandType.InlineField)
                continue;
            FieldInfo? field = method.Module.ResolveField(
                token,
                method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null,
                method.IsGenericMethod ? method.GetGenericArguments() : null
            );
            if (field?.DeclaringType?.Assembly == typeof(ApiTavrinResponse).Assembly)
                (op == OpCodes.Stfld ? written : read).Add(field);
        }
        return (read, written);
    }
}
