using Vrelworks.Framework.Core.Infra;

namespace AutoLetterBox;

/// <summary>Detects displays with rounded corners and a notch.</summary>
public static class AutoLetterBoxDeviceUtil
{
    public static bool IsiPhoneX() => DeviceInfo.IsPhoneX();
}
