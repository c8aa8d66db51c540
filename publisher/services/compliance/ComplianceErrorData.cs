using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Qdk.Dodarido.Dedididaza.Impl;

namespace Quenza.Qdk.Dodarido.Dedididaza;

public enum ComplianceServiceErrorCategory
{
    Unknown = 0,
    Precondition = 1,

    /// <summary>The player's data has been deleted.</summary>
    PlayerDeleted = 2,
}

/// <summary>The reason why no PIN for the privacy portal is available.</summary>
public sealed record ComplianceErrorData
{
    public const string JsonKeyCode = "code";
    public const string JsonKeyCategory = "category";
    public const string JsonKeyMessage = "message";
    public const string JsonKeyDetails = "details";

    public ComplianceErrorData()
    {
    }

    public ComplianceErrorData(int code, ComplianceServiceErrorCategory category, string? message, string? details)
    {
        Code = code;
        Category = category;
        Message = message;
        Details = details;
    }

    public int Code { get; set; }

    public ComplianceServiceErrorCategory Category { get; set; }

    public string? Message { get; set; }

    public string? Details { get; set; }

    public static ComplianceErrorData? Parse(string text) => Parse(new JsonReader(text));

    /// <summary>Reads an error. Returns null if the JSON value is null.</summary>
    public static ComplianceErrorData? Parse(JsonReader reader)
    {
        if (!reader.ReadObjectStart())
        {
            return null;
        }

        var error = new ComplianceErrorData();
        while (reader.ReadKey()?.ToString() is { } key)
        {
            switch (key)
            {
                case JsonKeyCode:
                    error.Code = reader.ReadInt() ?? 0;
                    break;
                case JsonKeyCategory:
                    error.SetCategory(reader.ReadString()?.ToString());
                    break;
                case JsonKeyMessage:
                    error.Message = reader.ReadString()?.ToString();
                    break;
                case JsonKeyDetails:
                    error.Details = reader.ReadString()?.ToString();
                    break;
                default:
                    reader.IgnoreObject();
                    break;
            }
        }

        return error;
    }

    public JsonFragment ToJson(bool prettyPrint) => ToJson(new JsonFragment(prettyPrint));

    public JsonFragment ToJson(JsonFragment json)
    {
        json.ObjectBegin();
        json.Put(JsonKeyCode, Code);
        var categoryName = ComplianceServiceUtils.ErrorCategories.FirstOrDefault(entry => entry.Value == Category).Key;
        if (categoryName != null)
        {
            json.Put(JsonKeyCategory, categoryName);
        }

        json.Put(JsonKeyMessage, Message);
        json.Put(JsonKeyDetails, Details);
        json.ObjectEnd();
        return json;
    }

    public override string ToString() => ToString(false);

    public string ToString(bool prettyPrint) => ToJson(prettyPrint).ToString();

    private void SetCategory(string? categoryName)
    {
        if (categoryName == null)
        {
            return;
        }

        Category = ComplianceServiceUtils.ErrorCategories.GetValueOrDefault(categoryName, ComplianceServiceErrorCategory.Unknown);
        if (Category == ComplianceServiceErrorCategory.Unknown)
        {
            Log<ComplianceService>.Warn("Unknown ComplianceServiceErrorCategory type: {0}", categoryName);
        }
    }
}
