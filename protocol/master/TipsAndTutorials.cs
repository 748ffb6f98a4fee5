namespace Tavrin.Protocol.Master;

/// <summary>One tip.</summary>
public class TipsMaster
{
    public int tipsId; // id of the tip
    public string titleTextId = ""; // text id of the tip's title
    public string bodyTextId = ""; // text id of the tip's body
    public int weight; // relative chance of the tip in a draw
}

/// <summary>One step of a tutorial.</summary>
public class TutorialMaster
{
    public int id; // id of the step

    // the tutorial the step belongs to (the tutorial ids of the Tutorial enumeration, for example BEGINNER_MISSION =
    // 1001200)
    public int tutorialId;
    public string startScene = ""; // the name of the scene in which the tutorial starts
    public int startLevel; // the lowest player level at which the tutorial starts
    public int dialogType; // a DIALOG_TYPE of Tutorial, as the next two are an ARROW_TYPE and an ARROW_POSITION
    public int arrowType;
    public int arrowPosition;
    public int buttonId; // the button the step points at; key of GetTutorial
    public string textId = ""; // text id of the step's message
}

/// <summary>One reminder shown on the home screen.</summary>
public class ReminderMaster
{
    public int reminderId; // id of the reminder; key of GetSituation and of the reminder counts kept on the device
    public string reminderTextId = ""; // text id of the reminder plate

    // a REMINDER_TYPE of Reminder: COUNT is done after reminderClearCount actions, TERMS is shown while its rule holds
    public int reminderType;
    public int reminderRuleId; // a REMINDER_RULE
    public int reminderCategory; // a REMINDER_CATEGORY: DAILY counts anew each day
    public string reminderRuleParam = "";
    public int reminderClearCount; // the count at which a count-type reminder is done
    public float homeRate; // order on the home screen: reminders are sorted by it ascending
    public int levelMin; // lowest player level at which the reminder is shown
    public int levelMax; // highest player level at which the reminder is shown
    public string challengeScene = ""; // the name of the scene that the reminder plate opens
}

/// <summary>One line that the shop or workshop staff may say in a situation.</summary>
public class ShopSituationMaster
{
    public int category; // SITUATION_CATEGORY_SHOP = 1 or SITUATION_CATEGORY_WORKSHOP = 2 (the Shop enumeration)

    // the situation (the SITUATION_ values of the Shop enumeration, for example SITUATION_BUY = 2); key of GetSituation
    public int situationId;

    // the finer situation (the SITUATION_CONFIRM_ values of the Shop enumeration); the message chooser accepts the rows
    // whose value is in the caller's list, 0 when the caller gives none
    public int confirmId;
    public string textId = ""; // text id of the line, set on the staff's message label
    public int rate; // relative chance of the line among the candidates of a situation
    public int charaFaceId; // the number of the staff face image shown with the line
}

/// <summary>One material of a tradition (passing a body skill on in the workshop).</summary>
public class TraditionMaterialMaster
{
    public int traditionMaterialId; // id of the row
    public int traditionMaterialGroupId; // the material group of a body skill; key of GetDataSetByGroupId
    public int itemId; // the material item; key of GetData
    public int rarity; // rarity of the material item
    public int quantity; // quantity consumed
}

public class UserIconMaster
{
    // the id text of a profile icon; the icon dialog splits it into two numbers and lists the icons whose second number is
    // 0
    public string userIconId = "";
}
