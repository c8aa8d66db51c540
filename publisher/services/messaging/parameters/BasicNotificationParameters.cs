using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>A message that the service makes from one of its templates.</summary>
public class BasicNotificationParameters
{
    protected BasicNotificationParameters(Builder builder) =>
        (TemplateId, TemplateParameters, Locale) = (builder.TemplateId, builder.TemplateParameters, builder.Locale);

    public int TemplateId { get; }

    /// <summary>What the template fills in.</summary>
    public Dictionary<string, object?>? TemplateParameters { get; }

    public string? Locale { get; }

    /// <summary>What is sent. A message of a batch names its recipient.</summary>
    public virtual Dictionary<string, object?> ToDictionary(Pid? recipient = null)
    {
        var message = new Dictionary<string, object?> { ["template_id"] = TemplateId };
        AddPresent(message, "params", TemplateParameters);
        AddPresent(message, "locale", Locale);
        AddPresent(message, "qid", recipient);
        return message;
    }

    protected static void AddPresent(Dictionary<string, object?> message, string name, object? value)
    {
        if (value != null)
        {
            message[name] = value;
        }
    }

    /// <summary>Collects the parts of a message; it can be used again.</summary>
    public class Builder(int templateId)
    {
        public int TemplateId { get; set; } = templateId;

        public Dictionary<string, object?>? TemplateParameters { get; set; }

        public string? Locale { get; set; }

        public BasicNotificationParameters Build() => new(this);
    }
}
