using System.Collections;
using System.Reflection;
using System.Reflection.Emit;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Server;

namespace Tavrin.Tests.Play;

/// <summary>A field that screens read and that the server never fills shows a nought, or nothing, for ever.</summary>
public sealed class ShownFieldTests
{
    private const BindingFlags All =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Here nothing is the truth: there is no such sale, price, lock, limit, notice, weather or wait, or what the line says.</summary>
    private static readonly string[] s_none =
    [
        "ApiTavrinResponseChatStationFetch.appendFetchChatPostList", // only a team's posts change
        "ApiTavrinResponseChatStationFetch.deletedChatPostIdList", // nobody can delete a post
        "ApiTavrinResponseChatStationFetch.remainTimeMinute",
        "ApiTavrinResponseChatTeamFetch.deletedChatPostIdList", // nobody can delete a post
        "ApiTavrinResponseChatUserCupFetch.appendFetchChatPostList", // only a team's posts change
        "ApiTavrinResponseChatUserCupFetch.deletedChatPostIdList", // nobody can delete a post
        "ApiTavrinResponseRacePreResult.retryAfter",
        "ApiTavrinResponseRacePreResult.waitPollingMilliSecond",
        "ApiTavrinResponseRacePvpDetailInfo.partsRegulationList", // only skills are forbidden
        "ApiTavrinResponseRacePvpResultInfo.addItemList", // paid when the race is scored
        "ApiTavrinResponseRacePvpResultInfo.resultMessageList", // only the story talks
        "ApiTavrinResponseRaceUgcBattleResultInfo.resultMessageList", // only the story talks
        "ApiTavrinResponseRaceUserCupResult.startMessageList", // only the story talks
        "ApiTavrinResponseRaceUserCupResultInfo.addItemList", // paid when the cup is over
        "ApiTavrinResponseRaceUserCupResultInfo.resultMessageList", // only the story talks
        "ApiTavrinResponseSeasonInfo.hintsTipsUrl", // one page for all seasons
        "ApiTavrinResponseSeasonInfo.informationEventId",
        "ApiTavrinResponseTutorialLotteryExecute.bonusItemList", // no bonus in a lesson
        "ApiTavrinResponseUrlUrlJson.closeChatTime",
        "ApiTavrinResponseUrlUrlJson.noticeTime",
        "ApiTavrinResponseUserInfo.statusFlag",
        "BodySkillUpDownFlag.flag",
        "Course.effect",
        "Customize.defaultExecLimit",
        "Customize.execLimit",
        "DressUp.effectList", // the values before and after tell it
        "DressUp.requiredItemList", // no tool is needed
        "Item.lockQuantity",
        "RaceResult.eventName", // races bear the cup's name
        "RaceWorldBuff.contentsDir", // one page for all bonuses
        "RaceWorldMap.costForceUse",
        "RaceWorldMap.costItemId",
        "RaceWorldRule.ruleValue",
        "StorageItem.limitedTime",
        "StorageItem.lockQuantity",
        "TeamBattleHijackRoundResult.addItemList", // prizes go by the week
        "UserCupPlan.recommendRewardImage", // the rewards' icons stand there
        "VersionInfo.url", // the tables come from the server itself
    ];

    [Fact]
    public void The_server_fills_what_the_client_shows()
    {
        HashSet<FieldInfo> sent = Reachable(typeof(ApiTavrinResponse)),
            received = Reachable(typeof(ApiTavrinRequest));
        (HashSet<FieldInfo> read, HashSet<FieldInfo> told) = Uses(typeof(MenuScreen).Assembly);
        (HashSet<FieldInfo> used, HashSet<FieldInfo> filled) = Uses(typeof(GameServer).Assembly, typeof(Track).Assembly);
        // Lists are also filled by adding to them.
        filled.UnionWith(used.Where(field => IsList(field.FieldType)));
        // What the player's device has sent comes back as it was.
        filled.UnionWith(told.Where(received.Contains));
        HashSet<Type?> made = [.. filled.Select(field => field.DeclaringType)];
        string[] empty =
        [
            .. read.Where(field => sent.Contains(field) && IsValue(field.FieldType) && made.Contains(field.DeclaringType))
                .Except(filled)
                .Select(field => $"{field.DeclaringType!.Name}.{field.Name}"),
        ];
        Assert.Empty(empty.Except(s_none));
        Assert.Empty(s_none.Except(empty)); // filled by now, or shown no more
    }

    /// <summary>Not a record: a number, a flag, a text or a list.</summary>
    private static bool IsValue(Type type) => type.IsPrimitive || type == typeof(string) || IsList(type);

    private static bool IsList(Type type) => typeof(IList).IsAssignableFrom(type);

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
