/*
 * Checks how the shared object pool fills, resets and hands out scene objects, and which images
 * belong to known and unknown IDs. xUnit creates a new instance of the class for each test, so the
 * constructor each time starts a host, gives the pool a root object and registers a template that
 * counts its calls. The tests use that count and object identity to tell new objects from reused
 * ones. The image tests register the real templates or ask the factories directly, then look at
 * sprite names and logged messages.
 */
using System.Globalization;
using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests scene object pools and the lookup of images by ID.</summary>
public sealed class PoolTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ObjectPool _pool = ObjectPool.GetInstance();
    private int _createdCount;

    public PoolTests()
    {
        _pool.Init(SceneObject.Create("pools"));
        Templates.Add("Thing", () =>
        {
            _createdCount++;
            return WorldObject.Empty("thing");
        });
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void APoolGrowsOnDemand()
    {
        const int DefaultPoolSize = 5;
        // Zero instances means the default: all five objects are made during registration, before
        // the first GetObject call.
        _pool.RegisterObject("Thing", "things", numberOfInstances: 0);
        Assert.Equal(DefaultPoolSize, _createdCount);

        // A second pool with the same name is ignored.
        _pool.RegisterObject("Other", "things", numberOfInstances: 100);
        // ToArray runs the lazy query at once. Five requests use up the prepared objects, and the
        // sixth makes the pool call the template again, so the count goes from 5 to 6.
        var usedObjects = Enumerable.Range(0, DefaultPoolSize + 1).Select(_ => _pool.GetObject("things")!).ToArray();
        Assert.Equal(DefaultPoolSize + 1, _createdCount);
        Assert.Distinct(usedObjects);
    }

    [Fact]
    public void AReturnedObjectIsResetAndReusedOnce()
    {
        _pool.RegisterObject("Thing", "things", numberOfInstances: 1);
        var pooledObject = _pool.GetObject("things")!;
        pooledObject.SetActive(true);
        pooledObject.LocalPosition = Vector3.One;
        pooledObject.LocalScale = new Vector3(3);
        pooledObject.LocalAngles = Vector3.One;
        _pool.ReturnObject(pooledObject);
        // If the second return stored the object again, the last GetObject below would hand out an
        // object that is already in use.
        _pool.ReturnObject(pooledObject);

        Assert.Same(pooledObject, _pool.GetObject("things"));
        Assert.False(pooledObject.ActiveSelf);
        Assert.Equal(Vector3.Zero, pooledObject.LocalPosition);
        Assert.Equal(Vector3.One, pooledObject.LocalScale);
        Assert.Equal(Vector3.Zero, pooledObject.LocalAngles);
        Assert.NotSame(pooledObject, _pool.GetObject("things"));
    }

    [Fact]
    public void APoolAcceptsObjectsThatItDidNotCreate()
    {
        _pool.RegisterObject("Thing", "things", numberOfInstances: 1);
        var externalObject = SceneObject.Create("found");
        // The pool has to be named here because this object did not come from it. The later return
        // without a name shows that the object then stays tied to "things".
        _pool.ReturnObject(externalObject, "things");
        Assert.Same(externalObject, _pool.GetObject("things"));

        _pool.ReturnObject(externalObject);
        Assert.False(externalObject.ActiveSelf);
        Assert.Same(externalObject, _pool.GetObject("things"));
    }

    [Fact]
    public void EveryTemplateIsCreatedWithoutMissingImages()
    {
        var errors = new List<string>();
        // Subscribed before Register so that messages logged while the templates are built count
        // too.
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind != MessageKind.Log)
            {
                errors.Add(message);
            }
        };
        PooledTemplates.Register(SceneObject.Create("farm"));
        foreach (var effect in (string[])["Merge", "HarvestFx", "x2FX", "x4FX"])
        {
            Assert.True(_pool.GetObject(effect)!.Get<ParticleSystem>() is { Loops: false, Duration: > 0.5f });
        }

        Assert.Empty(errors);
    }

    [Fact]
    public void EveryCropHasAnImageForEachLevel()
    {
        PooledTemplates.Register(SceneObject.Create("farm"));
        var preview = SceneObject.Create("preview").Add<CropPreview>();
        _host.RunFrames();
        // Assert.All passes on an empty collection, so this check keeps the test from succeeding
        // without looking at a crop.
        Assert.NotEmpty(preview.crops);
        Assert.All(preview.crops, static crop =>
        {
            // For example, "tomato_0" is the key of a tomato of level 1.
            var id = crop.Key.Split('_')[0];
            var level = int.Parse(crop.Key.Split('_')[1], CultureInfo.InvariantCulture) + 1;
            Assert.Equal($"crops/{id}-{level}", crop.Value.Get<CropViewController>()!.visual.Sprite!.Name);
        });
    }

    [Fact]
    public void AMissingImageIsReplacedByTheFirstOfItsKind()
    {
        const string UnknownId = "unknown";
        var crops = CropVisualFactory.Instance;
        var buildings = BuildingVisualFactory.Instance;
        Assert.Equal("crops/tomato-1", crops.GetCropImage(UnknownId, level: 1, hasSeedBoost: true).Name);
        Assert.Equal("fruits/tomato", crops.GetFruitImage(UnknownId)!.Name);
        Assert.Equal("fruits/tomato", ProductVisualFactory.Instance.GetProductImage(UnknownId).Name);
        // The fallback does not keep the requested level: level 3 of an unknown building yields an
        // image of level 1.
        Assert.Equal("buildings/juicery-1", buildings.GetBuildingSprite(UnknownId, level: 3).Name);
        Assert.Equal("buildings/juicery-tank-tomato", buildings.GetTankSprite("juicery", UnknownId, level: 3).Name);
        Assert.Equal("animals/cow-pen-1", AnimalVisualFactory.Instance.GetPreviewSprite(UnknownId, level: 3).Name);
        Assert.Equal("ui/collectX1", UtilVisualFactory.Instance.GetSprite(UnknownId).Name);
    }
}
