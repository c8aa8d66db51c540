namespace Quenza.Core.Platform;

public enum GPUArchitecture
{
    NoValue = -1,
    Unknown = 0,
    CGA = 1,
    EGA = 2,
    VGA = 3,
    SVGA = 4,
    MDA = 5,
    HGC = 6,
    MCGA = 7,
    A8514 = 8,
    XGA = 9,
    LinearFrameBuffer = 10,
    PC98 = 11,
}

public enum GPUMemoryType
{
    NoValue = -1,
    Unknown = 0,
    VRAM = 1,
    DRAM = 2,
    SRAM = 3,
    WRAM = 4,
    EDORAM = 5,
    BurstSynchronousDRAM = 6,
    PipelinedBurstSRAM = 7,
    CDRAM = 8,
    RAM3D = 9,
    SDRAM = 10,
    SGRAM = 11,
}

public enum MemoryType
{
    Unknown = 0,
    Other = 1,
    DRAM = 2,
    SynchronousDRAM = 3,
    CacheDRAM = 4,
    EDO = 5,
    EDRAM = 6,
    VRAM = 7,
    SRAM = 8,
    RAM = 9,
    ROM = 10,
    Flash = 11,
    EEPROM = 12,
    FEPROM = 13,
    EPROM = 14,
    CDRAM = 15,
    RAM3D = 16,
    SDRAM = 17,
    SGRAM = 18,
    RDRAM = 19,
    DDR = 20,
    DDR2 = 21,
    DDR2FBDIMM = 22,
    DDR3 = 24,
    FBD2 = 25,
    DDR4 = 26,
}

/// <summary>The memory counters that <see cref="DeviceInfoBase.GetMemoryUtilizationInfo"/> can read.</summary>
[Flags]
public enum MemoryUtilizationCounters
{
    None = 0,
    All = -1,
    VideoUsedMemory = 2,
    VideoReservedMemory = 4,
    TotalReservedMemory = 8,
    TotalUsedMemory = 16,
    ProfilerUsedMemory = 32,
    ProfilerReservedMemory = 64,
    GxfUsedMemory = 128,
    GxfReservedMemory = 256,
    GcUsedMemory = 512,
    GcfReservedMemory = 1024,
    AudioUsedMemory = 2048,
    AudioReservedMemory = 4096,
    SystemUsedMemory = 8192,
}
