/*
 * Pins down how named records turn into events: the event name, the version, and the key under
 * which each property is written. One test goes through the record types by reflection, and the
 * others pass pairs of a record and its expected text to AssertEvents. The properties have
 * descriptive names, but the events have only general keys such as kingdom, phylum and value, so
 * the pairs are mainly a table of which property goes where. The records here never set the
 * clientDeviceTs of 9, which is the time that they supply by themselves.
 */
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

/// <summary>Tests the events that are created from client and device records with all properties set.</summary>
/// <remarks>Most values are the positions of their properties: "a" or 1 for the first, "b" or 2 for the second.</remarks>
public class ClientAndDeviceRecordTests : RecordTestBase
{
    /// <summary>Named records create events with a fixed name, whereas the base records need a name as an argument.</summary>
    [Fact]
    public void AllNamedRecordsHaveAParameterlessConstructor()
    {
        // Reflection finds new record types by itself, so they need no entry here.
        // GetExportedTypes returns only public types, and IsSubclassOf is false for QTrackEvent
        // itself. Abstract types are left out because they cannot be instantiated. The assembly is
        // the one that declares QTrackEvent, so records that are declared in another assembly are
        // not part of this check.
        var recordTypes = typeof(QTrackEvent).Assembly.GetExportedTypes()
            .Where(static type => type.IsSubclassOf(typeof(QTrackEvent)) && !type.IsAbstract);
        // IsSubclassOf looks at the whole chain of base types, so indirect descendants of
        // QTrackBaseRecord are excluded too. A type that is moved below QTrackBaseRecord is no
        // longer held to the rule. Both queries are lazy and run only when Assert.All goes through
        // them.
        var namedRecordTypes = recordTypes.Where(static type => !type.IsSubclassOf(typeof(QTrackBaseRecord)));
        // GetConstructor([]) looks for a public constructor without parameters, and returns null
        // if there is none. A constructor whose parameters are all optional does not count,
        // although C# code could call it without arguments. A type that had only a constructor
        // with an optional analyticsTriggered would therefore fail. Assert.All checks each type
        // before it reports, so a single run names all types that break the rule.
        Assert.All(namedRecordTypes, static type => Assert.NotNull(type.GetConstructor([])));
    }

    /// <summary>
    /// The constructor argument decides where the action of a cold app load goes: to the phylum by
    /// default, and to the kingdom with analyticsTriggered: true. With the action "b", the first
    /// event therefore has "phylum":"b" and the second has "kingdom":"b". The second also has no
    /// value, because ColdAppLoadId is not set. The value is the ID or counter that the event is
    /// about, while appLoadId is the ID under which the event is logged. They can differ, as 1 and
    /// 3 do here, so they must not be swapped.
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfAppLoadRecords() => AssertEvents(
        [
            (new QTrackColdAppLoadId { ColdAppLoadId = 1, Action = "b", AppLoadId = 3 },
                """count.cold_app_load_id 1.0.0 {"appLoadId":3,"clientDeviceTs":9,"counter":"cold_app_load_id","phylum":"b","value":1}"""),
            (new QTrackColdAppLoadId(analyticsTriggered: true) { Action = "b" },
                """count.cold_app_load_id 1.0.0 {"clientDeviceTs":9,"counter":"cold_app_load_id","kingdom":"b"}"""),
            (new QTrackColdAppLoadCounter { ColdAppLoadCounter = 1, AppLoadId = 2 },
                """count.cold_app_load_counter 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"cold_app_load_counter","value":1}"""),
            (new QTrackWarmAppLoadId { WarmAppLoadId = 1, Action = "b", AppLoadId = 3 },
                """count.warm_app_load_id 1.0.0 {"appLoadId":3,"clientDeviceTs":9,"counter":"warm_app_load_id","phylum":"b","value":1}"""),
            (new QTrackWarmAppLoadCounter { WarmAppLoadCounter = 1, AppLoadId = 2 },
                """count.warm_app_load_counter 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"warm_app_load_counter","value":1}"""),
            (new QTrackServerLoadId { ServerLoadId = 1, AppLoadId = 2 },
                """count.server_load_id 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"server_load_id","value":1}"""),
        ]);

    /// <summary>
    /// Most of these records write their only detail to the kingdom, but the exceptions matter.
    /// QTrackPackageVersion has no kingdom: its name goes to the genus, its version to the phylum,
    /// and its language to the class. Its counter and that of QTrackClientOperationMode repeat the
    /// full event name with the prefix "count.", while the other counters leave the prefix out.
    /// Enum members have a fixed text, so CPlusPlus becomes c_plus_plus and Sdk3p becomes sdk_3p.
    /// The versions differ as well: 1.0.2 for the operating system, 1.0.1 for the package version,
    /// and 1.0.0 for the rest.
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfClientRecords() => AssertEvents(
        [
            (new QTrackClientBuildVersion { ClientBuildVersion = "a", AppLoadId = 2 },
                """count.client_build_version 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_build_version","kingdom":"a"}"""),
            (new QTrackClientMake { ClientMake = "a", AppLoadId = 2 },
                """count.client_make 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_make","kingdom":"a"}"""),
            (new QTrackClientModel { Model = "a", AppLoadId = 2 },
                """count.client_model 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_model","kingdom":"a"}"""),
            (new QTrackClientModelVersion { ClientModelVersion = "a", AppLoadId = 2 },
                """count.client_model_version 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_model_version","kingdom":"a"}"""),
            (new QTrackClientMemory { ClientMemory = "a", AppLoadId = 2 },
                """count.client_memory 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_memory","kingdom":"a"}"""),
            (new QTrackClientNetworkCarrier { ClientNetworkCarrier = "a", AppLoadId = 2 },
                """
                count.client_network_carrier 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_network_carrier",
                "kingdom":"a"}
                """),
            (new QTrackClientNetworkConnection { ClientNetworkConnection = "a", AppLoadId = 2 },
                """
                count.client_network_connection 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_network_connection",
                "kingdom":"a"}
                """),
            (new QTrackClientOperationMode { Mode = "a", AppLoadId = 2 },
                """
                count.client_operation_mode 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"count.client_operation_mode",
                "kingdom":"a"}
                """),
            (new QTrackClientOsVersion { ClientOs = "a", ClientOsVersion = "b", AppLoadId = 3 },
                """
                count.client_os_version 1.0.2 {"appLoadId":3,"clientDeviceTs":9,"counter":"client_os_version","kingdom":"a",
                "phylum":"b"}
                """),
            (new QTrackClientPlatform { ClientPlatform = "a", AppLoadId = 2 },
                """count.client_platform 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"client_platform","kingdom":"a"}"""),
            (new QTrackTimeZone { TimeZone = "a", AppLoadId = 2 },
                """count.time_zone 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"time_zone","kingdom":"a"}"""),
            (new QTrackUserAgent
            {
                Browser = "a", BrowserVersion = "b", OperatingSystem = "c", Locale = "d", UserAgent = "e", AppLoadId = 6, ClientId = 7,
                PlayerId = 8,
            },
                """
                count.user_agent 1.0.0 {"appLoadId":6,"class":"c","clientDeviceTs":9,"clientId":7,"counter":"user_agent",
                "family":"d","genus":"e","kingdom":"a","phylum":"b","playerId":8}
                """),
            (new QTrackPlimsyClientVersion { Version = "a" },
                """count.plimsy_client_version 1.0.0 {"clientDeviceTs":9,"counter":"plimsy_client_version","kingdom":"a"}"""),
            (new QTrackQdkRelease
            {
                PackageLanguage = QTrackQdkRelease.EPackageLanguage.CPlusPlus, PackageVersion = "b", IndividualPackageDetails = "c",
                AppLoadId = 4,
            },
                """
                count.qdk_release 1.0.0 {"appLoadId":4,"clientDeviceTs":9,"counter":"qdk_release","genus":"c",
                "kingdom":"c_plus_plus","phylum":"b"}
                """),
            (new QTrackPackageVersion
            {
                PackageName = "a", PackageVersion = "b", SdkType = QTrackPackageVersion.ESdkType.Sdk3p, AppLoadId = 4, Language = "e",
            },
                """
                count.package_version 1.0.1 {"appLoadId":4,"class":"e","clientDeviceTs":9,"counter":"count.package_version",
                "family":"sdk_3p","genus":"a","phylum":"b"}
                """),
        ]);

    /// <summary>
    /// Similar properties do not go to the same key in each record. Brand is the attribute of the
    /// CPU, GPU and memory records, but the genus of the storage record, which has an Attribute
    /// property of its own. QTrackDeviceController writes its category to the attribute and has no
    /// kingdom. QTrackDeviceLocale adds the fixed phylum device_platform_lang, and its counter is
    /// locale, not device_locale. An enum also takes up a position: in the GPU profile, Cga and
    /// Vram stand in the places of "b" and "c", so the name is "d".
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfDeviceRecords() => AssertEvents(
        [
            (new QTrackDeviceAudio
            {
                PrimaryOutputDevice = "a", PrimaryInputDevice = "b", AudioChannel = "c", DeviceList = "d", AppLoadId = 5,
            },
                """
                count.device_audio 1.0.0 {"appLoadId":5,"class":"c","clientDeviceTs":9,"counter":"device_audio","genus":"d",
                "kingdom":"a","phylum":"b"}
                """),
            (new QTrackDeviceCpuProfile
            {
                Brand = "a", Architecture = "b", MaxClockSpeedMegaHertz = "c", Name = "d", NumberLogicalProcessors = 5, AppLoadId = 6,
            },
                """
                count.device_cpu_profile 1.0.0 {"appLoadId":6,"attribute":"a","class":"c","clientDeviceTs":9,
                "counter":"device_cpu_profile","genus":"d","kingdom":"b","value":5}
                """),
            (new QTrackDeviceDisplay
            {
                DisplayCount = "a", PixelsPrimaryDisplay = "b", VirtualScreenDimensionsPixels = "c", NotchSizePixels = "d",
                ScreenSizePixels = "e", ScreenDensityPPI = "f", RefreshRateHertz = 7, AppLoadId = 8,
            },
                """
                count.device_display 1.0.0 {"appLoadId":8,"attribute":"a","class":"d","clientDeviceTs":9,
                "counter":"device_display","family":"e","genus":"f","kingdom":"b","phylum":"c","value":7}
                """),
            (new QTrackDeviceGpuDriver { Brand = "a", DriverVersion = "b", DisplayDrivers = "c", AppLoadId = 4 },
                """
                count.device_gpu_driver 1.0.0 {"appLoadId":4,"attribute":"a","clientDeviceTs":9,"counter":"device_gpu_driver",
                "genus":"c","kingdom":"b"}
                """),
            (new QTrackDeviceGraphicsApi { GraphicsApiName = "a", DriverVersionNumber = "b", FeatureLevel = "c", AppLoadId = 4 },
                """
                count.device_graphics_api 1.0.0 {"appLoadId":4,"attribute":"a","clientDeviceTs":9,"counter":"device_graphics_api",
                "genus":"c","kingdom":"b"}
                """),
            (new QTrackDeviceId { DeviceId = "a", AppLoadId = 2 },
                """count.device_id 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"device_id","kingdom":"a"}"""),
            (new QTrackDeviceLocale { DeviceLang = "a" },
                """count.device_locale 1.0.0 {"clientDeviceTs":9,"counter":"locale","kingdom":"a","phylum":"device_platform_lang"}"""),
            (new QTrackDeviceMemoryCapacityBytes { DeviceMemoryCapacityBytes = "a", AppLoadId = 2 },
                """
                count.device_memory_capacity_bytes 1.0.0 {"appLoadId":2,"clientDeviceTs":9,
                "counter":"device_memory_capacity_bytes","kingdom":"a"}
                """),
            (new QTrackDeviceController
            {
                ControllerCategory = QTrackDeviceController.EControllerCategory.Mouse, ApiMethod = "b", ControllerName = "c", AppLoadId = 4,
            },
                """
                count.device_controller 1.0.0 {"appLoadId":4,"attribute":"mouse","clientDeviceTs":9,"counter":"device_controller",
                "genus":"c","phylum":"b"}
                """),
            (new QTrackDeviceGpuProfile
            {
                Brand = "a", Architecture = QTrackDeviceGpuProfile.EArchitecture.Cga,
                VideoMemoryType = QTrackDeviceGpuProfile.EVideoMemoryType.Vram, Name = "d", VideoRamBytes = 5, AppLoadId = 6,
            },
                """
                count.device_gpu_profile 1.0.0 {"appLoadId":6,"attribute":"a","class":"vram","clientDeviceTs":9,
                "counter":"device_gpu_profile","genus":"d","kingdom":"cga","value":5}
                """),
            (new QTrackDeviceRamProfile
            {
                Brand = "a", Architecture = QTrackDeviceRamProfile.EArchitecture.Cache, CapacityBytes = "c", Speed = "d", Name = "e",
                RelativePosition = 6, AppLoadId = 7,
            },
                """
                count.device_ram_profile 1.0.0 {"appLoadId":7,"attribute":"a","class":"c","clientDeviceTs":9,
                "counter":"device_ram_profile","family":"d","genus":"e","kingdom":"cache","value":6}
                """),
            (new QTrackDeviceStorageProfile
            {
                Attribute = "a", InternalOrExternal = QTrackDeviceStorageProfile.EInternalOrExternal.External, RemainingSizeBytes = "c",
                TotalSizeBytes = "d", Brand = "e", Value = 6, AppLoadId = 7,
            },
                """
                count.device_storage_profile 1.0.0 {"appLoadId":7,"attribute":"a","class":"d","clientDeviceTs":9,
                "counter":"device_storage_profile","genus":"e","kingdom":"external","phylum":"c","value":6}
                """),
        ]);

    /// <summary>
    /// The first four records create countdetail events, which have numbered keys instead of
    /// kingdom or phylum. Their string1 is the event name without its prefix, so the texts of the
    /// record start at string2, but its numbers start at number1. For the CPU, the 5 of
    /// PercentLoad1p is thus number1, and the 11 of PercentLoad99p is number7. The memory record
    /// fills number1 to number8 and string2 to string7. QTrackGamePerformance creates a count event
    /// with the general keys. Enum texts follow no common pattern: Balanced becomes balanced and
    /// P50 becomes p50, but Unknown and InMainMenu keep their capitals.
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfPerformanceRecords() => AssertEvents(
        [
            (new QTrackPerformanceCpuUtilization
            {
                TotalNumberOfCores = "a", TotalSpeedMegaHertz = "b", TotalUtilizationPercent = "c", AppLoadId = 4, PercentLoad1p = 5,
                PercentLoad5p = 6, PercentLoad25p = 7, PercentLoad50p = 8, PercentLoad75p = 9, PercentLoad95p = 10, PercentLoad99p = 11,
            },
                """
                countdetail.performance_cpu_utilization 1.0.0 {"appLoadId":4,"clientDeviceTs":9,"number1":5,"number2":6,
                "number3":7,"number4":8,"number5":9,"number6":10,"number7":11,"string1":"performance_cpu_utilization",
                "string2":"a","string3":"b","string4":"c"}
                """),
            (new QTrackPerformanceMemoryUtilization
            {
                AudioReservedMemory = 1, AudioUsedMemory = 2, GCReservedMemory = 3, GCUsedMemory = 4, GfxReservedMemory = 5,
                GfxUsedMemory = 6, ProfilerReservedMemory = 7, ProfilerUsedMemory = 8, TotalReservedMemory = "i", TotalUsedMemory = "j",
                SystemUsedMemory = "k", VideoReservedMemory = "l", VideoUsedMemory = "m", PerformanceProfile = "n",
            },
                """
                countdetail.performance_memory_utilization 1.0.0 {"clientDeviceTs":9,"number1":1,"number2":2,"number3":3,
                "number4":4,"number5":5,"number6":6,"number7":7,"number8":8,"string1":"performance_memory_utilization",
                "string2":"i","string3":"j","string4":"k","string5":"l","string6":"m","string7":"n"}
                """),
            (new QTrackPerformanceBattery
            {
                BatteryRemainingPercent = 1, BatteryStatus = "b", AppLoadId = 3,
                PowerSetting = QTrackPerformanceBattery.EPowerSetting.Balanced,
            },
                """
                countdetail.performance_battery 1.0.0 {"appLoadId":3,"clientDeviceTs":9,"number1":1,
                "string1":"performance_battery","string2":"b","string3":"balanced"}
                """),
            (new QTrackPerformanceThermal
            {
                TemperatureCelsius = "a", ThermalState = QTrackPerformanceThermal.EThermalState.Unknown, ThermalStateNumber = 3,
                AppLoadId = 4,
            },
                """
                countdetail.performance_thermal 1.0.0 {"appLoadId":4,"clientDeviceTs":9,"number1":3,
                "string1":"performance_thermal","string2":"a","string3":"Unknown"}
                """),
            (new QTrackGamePerformance
            {
                FpsCategory = QTrackGamePerformance.EFpsCategory.P50, FpsValue = "b",
                GamePhase = QTrackGamePerformance.EGamePhase.InMainMenu, UserData = "d", AppLoadId = 5,
            },
                """
                count.game_performance 1.0.0 {"appLoadId":5,"class":"InMainMenu","clientDeviceTs":9,
                "counter":"count.game_performance","family":"d","kingdom":"p50","phylum":"b"}
                """),
        ]);
}
