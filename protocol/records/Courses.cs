namespace Tavrin.Protocol.Records;

/// <summary>
/// A course: its ordered sections, props, cameras and placement. The race builds it in 3-D, the course editor writes it.
/// </summary>
public class Course
{
    public int courseId; // the course id; the player's own courses use 20000 to 29999
    public int status; // the course's status
    public int type; // the course type
    public int conditionDifficulty; // the difficulty of the course condition
    public string name = ""; // the course name
    public string comment = ""; // the course comment
    public int scenery; // the scenery (background) item id
    public int effect; // the course condition id
    public List<int> attributeList = []; // the course attribute ids

    // the sections in running order, one CourseSection each (a race record's section passages count along this list)
    public List<CourseSection> sectionList = [];
    public List<CourseAccessory> accessoryList = []; // the props placed on sections
    public List<CourseCamera> cameraList = []; // the race cameras

    // the placement: [0] x and [2] z offset in units of 10^-4 m, [1] rotation about the vertical axis in tenths of a
    // degree, [3] the format marker (1 or more). A list with fewer than 4 values, or with [3] below 1, is of the older
    // format, whose x and z are in units of 10^-2 m: on reading, x and z are multiplied by 100 and the marker 1 is
    // inserted at [3]
    public List<int> xyz = [];
    public bool isTestCourse; // true for a test course
    public string recordUserName = ""; // the name of the record holder
    public uint recordTime; // the record time in milliseconds
    public int editedAt; // when the course was last edited; 0 or less = never edited
    public string profileId = ""; // the creator's public profile id
    public int bgmId; // the background-music id
}

/// <summary>One prop placed on a course.</summary>
public class CourseAccessory
{
    public int index; // the index of the section it is attached to
    public int itemId; // the prop's item id

    // the prop's location: 0 left or front, 1 right or back, -1 a prop group; it also selects the prop's model variant
    public int value;
}

/// <summary>One race camera of a course.</summary>
public class CourseCamera
{
    // the camera values in hundredths: position x, y, z, then angles x, y, z in hundredths of a degree, then the field of
    // view; a fixed-direction camera needs exactly 6 values, a thumbnail camera exactly 7, a normal camera at least 3 for
    // its position; a climax camera uses only the first value, unscaled
    public List<int> xyz = [];

    // pairs of section indexes (start, end) where the camera applies; an odd count makes the camera invalid
    public List<int> influence = [];

    // the camera kind is type modulo 1000 (0 normal, 1 fixed direction, 2 climax, 3 thumbnail); type above 999 makes the
    // camera interpolate
    public int type;
}

public class CourseItem
{
    public int category;
    public string categoryName = "";
    public List<SimpleItem> itemList = [];
}

/// <summary>One section of a course.</summary>
public class CourseSection
{
    public int itemId; // the section's item id (course-section category of Item)
    public int direction; // the section's variant (its sub id)

    // the smallest height difference in millimetres between this section and another section that overlaps it (negative
    // when that section lies below), computed by the course editor; 0 when no section overlaps
    public int value;
}

public class CourseShopCategory
{
    public int category;
    public string categoryName = "";
    public string categoryIconImage = "";
    public List<CourseShopContents> courseShopContentsList = [];
}

public class CourseShopContents
{
    public int contentsId;
    public int category;
    public SimpleItem? consumeItem;
    public bool isNotForSale;
    public List<SimpleItem> itemList = [];
}

public class CourseShopContentsOrder
{
    public int contentsId;
    public int quantity;
}

public class CourseShopPopData
{
    public int contentsId;
    public int popType;
    public int saleId;
    public int discount;
    public uint endTime;
}

public class CourseSimpleData
{
    public string name = "";
    public List<int> attributeList = [];
    public int effect;
}

public class CourseTimeRecord
{
    public string recordName = "";
    public string time = ""; // the time as display text
    public string gearName = "";
    public string motorName = "";
    public string machineName = "";
    public string playerName = "";
    public string playerClass = "";
}

public class MemberCourse
{
    public string profileId = "";
    public string userName = "";
    public Course? course;
}

public class StartLaneSetting
{
    public int raceCategoryId;
    public int startLane;
}
