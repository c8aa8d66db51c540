using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>A message that the service creates from one of its templates.</summary>
public class BasicNotificationParameters
{
    protected BasicNotificationParameters(Builder builder)
    {
        TemplateId = builder.TemplateId;
        TemplateParameters = builder.TemplateParameters;
        Locale = builder.Locale;
    }

    public int TemplateId { get; }

    /// <summary>The values for the template's placeholders.</summary>
    public Dictionary<string, object?>? TemplateParameters { get; }

    public string? Locale { get; }

    /// <summary>Converts the message to a request body.</summary>
    /// <param name="recipient">The recipient of a message in a batch, or null for a single message.</param>
    public virtual Dictionary<string, object?> ToDictionary(Pid? recipient = null)
    {
        var message = new Dictionary<string, object?> { ["template_id"] = TemplateId };
        AddIfNotNull(message, "params", TemplateParameters);
        AddIfNotNull(message, "locale", Locale);
        AddIfNotNull(message, "qid", recipient);
        return message;
    }

    protected static void AddIfNotNull(Dictionary<string, object?> message, string name, object? value)
    {
        if (value != null)
        {
            message[name] = value;
        }
    }

    /// <summary>Builds the parameters of a message that the service creates from a template. Can be used repeatedly.</summary>
    public class Builder(int templateId)
    {
        public int TemplateId { get; set; } = templateId;

        public Dictionary<string, object?>? TemplateParameters { get; set; }

        public string? Locale { get; set; }

        public BasicNotificationParameters Build() => new(this);
    }
}
