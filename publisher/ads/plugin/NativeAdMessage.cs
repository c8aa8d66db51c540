using Nexo;

namespace Quenza.Ads;

/// <summary>A message from the plug-in about one ad.</summary>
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

    /// <summary>Parses a message, or returns null if the text is invalid. Details that contain no values are replaced with null.</summary>
    public static NativeAdMessage? CreateFromJson(string? text)
    {
        try
        {
            var message = AdJson.Read<NativeAdMessage>(text);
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
