namespace Quenza.Core.Platform;

/// <summary>A size in pixels or inches, depending on the property that returns it.</summary>
public sealed class Size(float width, float height)
{
    public Size()
        : this(0, 0)
    {
    }

    public float Width { get; } = width;

    public float Height { get; } = height;

    public override string ToString() => $"{Width} x {Height}";
}

/// <summary>A rectangle on the display, in pixels.</summary>
public sealed class Rect(float x, float y, float width, float height)
{
    public Rect()
        : this(0, 0, 0, 0)
    {
    }

    public float X { get; } = x;

    public float Y { get; } = y;

    public float Width { get; } = width;

    public float Height { get; } = height;

    public override string ToString() => $"{Width} x {Height} at {X}, {Y}";
}

/// <summary>An input device and its detection method (see <see cref="DeviceInfoApiMethod"/>).</summary>
public sealed class DeviceControllerInfo(DeviceControllerType deviceControllerType, string deviceControllerName, string apiMethod)
{
    public DeviceControllerType DeviceControllerType { get; } = deviceControllerType;

    public string DeviceControllerName { get; } = deviceControllerName;

    public string ApiMethod { get; } = apiMethod;
}

/// <summary>A storage volume. Its sizes are decimal strings or <see cref="DeviceInfoConstants.UnknownValue"/>.</summary>
public sealed class DeviceStorageInfo(string remainingSizeInBytes, string totalSizeInBytes, bool isExternalStorage)
{
    public string RemainingSizeInBytes { get; } = remainingSizeInBytes;

    public string TotalSizeInBytes { get; } = totalSizeInBytes;

    public bool IsExternalStorage { get; } = isExternalStorage;
}

/// <summary>An installed memory module.</summary>
public sealed class PhysicalMemoryInfo(string ramManufacturerName, string ramName, MemoryType ramType, long ramSize, long ramSpeed)
{
    public string RamManufacturerName { get; } = ramManufacturerName;

    public MemoryType RamType { get; } = ramType;

    public string RamName { get; } = ramName;

    public long RamSize { get; } = ramSize;

    public long RamSpeed { get; } = ramSpeed;
}
