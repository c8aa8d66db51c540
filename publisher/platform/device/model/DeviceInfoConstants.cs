namespace Quenza.Core.Platform;

/// <summary>Placeholders for unavailable values.</summary>
public static class DeviceInfoConstants
{
    /// <summary>The placeholder for any text that the device cannot provide.</summary>
    public static readonly string UnknownValue = nameof(TriState.Unknown);

    /// <summary>The advertising ID of a device whose owner has limited ad tracking.</summary>
    public const string ZeroedIDFA = "00000000-0000-0000-0000-000000000000";
}

/// <summary>The names of the interfaces through which input controllers are detected.</summary>
public static class DeviceInfoApiMethod
{
    public const string NexoInputSystem = "nexo-inputsystem";
    public const string NexoLegacyInputManager = "nexo-legacy";
    public const string NativeWMI = "native-wmi";
    public const string Other = "other";
}
