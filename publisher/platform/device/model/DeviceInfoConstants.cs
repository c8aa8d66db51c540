namespace Quenza.Core.Platform;

/// <summary>Texts that stand for facts which are not available.</summary>
public static class DeviceInfoConstants
{
    /// <summary>The one answer for every text that the device cannot supply.</summary>
    public static readonly string UnknownValue = nameof(TriState.Unknown);

    /// <summary>The advertising id of a device whose owner has limited tracking.</summary>
    public const string ZeroedIDFA = "00000000-0000-0000-0000-000000000000";
}

/// <summary>How an input controller was detected.</summary>
public static class DeviceInfoApiMethod
{
    public const string NexoInputSystem = "nexo-inputsystem";
    public const string NexoLegacyInputManager = "nexo-legacy";
    public const string NativeWMI = "native-wmi";
    public const string Other = "other";
}
