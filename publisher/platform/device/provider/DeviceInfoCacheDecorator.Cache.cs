namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    /// <summary>
    /// The cached device information. The initial value of each field means that nothing is cached. Each field can be written atomically.
    /// </summary>
    private sealed class DeviceInfoCache
    {
        public string? PersistentDataPath;
        public string? CarrierName;
        public string? AndroidId;
        public FormFactor FormFactor = FormFactor.NoValue;

        /// <summary>The client ID, boxed because the struct is too large to be written atomically.</summary>
        public object? ClientId;
        public string? OperatingSystem;
        public Version? OperatingSystemVersion;
        public Platform Platform = Platform.NoValue;
        public string? Manufacturer;
        public string? DeviceModel;
        public string? DeviceUniqueIdentifier;
        public string? UserAgent;
        public float DeviceMemoryMB = -1;
        public IReadOnlyList<PhysicalMemoryInfo>? PhysicalMemoryInfos;
        public string? CPUManufacturerName;
        public string? CPUArchitectureName;
        public string? CPUProcessorName;
        public int CPUMaxClockSpeedInMhz;
        public int CPUNumberOfPhysicalCores;
        public int CPUNumberOfLogicalCores;
        public string? GPUManufacturer;
        public GPUArchitecture GPUArchitecture = GPUArchitecture.NoValue;
        public string? GPUName;
        public int GPUMemorySize = -1;
        public GPUMemoryType GPUMemoryType = GPUMemoryType.NoValue;
        public string? GPUDriverVersion;
        public string? GPUDriverList;
        public string? GraphicsApiName;
        public string? GraphicsApiVersion;
        public string? GraphicsApiFeatureLevel;
        public double ScreenDPI;
        public int ScreenWidth;
        public int ScreenHeight;
    }
}
