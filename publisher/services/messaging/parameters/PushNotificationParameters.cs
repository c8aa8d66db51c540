using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>A push notification with options for each type of device.</summary>
public class PushNotificationParameters : BasicNotificationParameters
{
    protected PushNotificationParameters(Builder builder)
        : base(builder)
    {
        ExtraData = builder.ExtraData;
        AmazonOptions = builder.AmazonOptions;
        AndroidOptions = builder.AndroidOptions;
        IOSOptions = builder.IOSOptions;
    }

    /// <summary>Game data that is delivered with the notification.</summary>
    public Dictionary<string, string>? ExtraData { get; }

    public PnOptionsAmazon? AmazonOptions { get; }

    public PnOptionsAndroid? AndroidOptions { get; }

    public PnOptionsIOS? IOSOptions { get; }

    /// <inheritdoc/>
    public override Dictionary<string, object?> ToDictionary(Pid? recipient = null)
    {
        var message = base.ToDictionary(recipient);
        AddIfNotNull(message, "extra", ExtraData);
        AddIfNotNull(message, "android", AndroidOptions?.ToDictionary());
        AddIfNotNull(message, "ios", IOSOptions?.ToDictionary());
        AddIfNotNull(message, "amazon", AmazonOptions?.ToDictionary());
        return message;
    }

    /// <inheritdoc/>
    public new class Builder(int templateId) : BasicNotificationParameters.Builder(templateId)
    {
        public Dictionary<string, string>? ExtraData { get; set; }

        public PnOptionsAmazon? AmazonOptions { get; set; }

        public PnOptionsAndroid? AndroidOptions { get; set; }

        public PnOptionsIOS? IOSOptions { get; set; }

        public new PushNotificationParameters Build() => new(this);
    }
}
