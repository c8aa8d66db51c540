using Nexo;

namespace Quenza.Ads;

/// <summary>What the plug-in says about one ad.</summary>
public sealed class NativeAdMessage
{
    public string? objectHashCode;
    public string? impressionId;
    public string? surfaceName;
    public string? adCreativeType;
    public LoadedAdDetails? loadedAdDetails;
    public string? stage;
    public bool isRewardedAd;
    public AdLifeCycleCallbackDetails? adLifeCycleCallbackDetails;

    /// <summary>None for a text that cannot be read; details that say nothing are none too.</summary>
    public static NativeAdMessage? CreateFromJson(string? text)
    {
        try
        {
            var message = AdRecord.Read<NativeAdMessage>(text);
            if (message?.loadedAdDetails?.IsNull() == true)
            {
                message.loadedAdDetails = null;
            }

            if (message?.adLifeCycleCallbackDetails?.IsNull() == true)
            {
                message.adLifeCycleCallbackDetails = null;
            }

            return message;
        }
        catch (JsonFormatException e)
        {
            AdLogger.Info($"NativeAdMessage: JSON Error! Exception message: {e.Message} String object: {text}");
            return null;
        }
    }

    public override string ToString() => RecordJson.Write(this);
}
