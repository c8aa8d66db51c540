using Nexo;

namespace Vrelworks.Orchado;

/// <content>Makes an order: what it asks for, and what it pays.</content>
public partial class OrderProvider
{
    public const string OrderType_random = "OrderType_random";
    public const string OrderType_failsafe = "OrderType_failsafe";
    public const string OrderType_weighted = "OrderType_weighted";

    /// <summary>All products together must weigh no more than a number can say.</summary>
    private const float HighestWeight = 1_000_000;

    /// <summary>So many stories of their own do customers tell for each that anybody may tell.</summary>
    private const int OwnStories = 5;

    private const string Anybody = "anybody";

    /// <summary>Lets one order come.</summary>
    public void generate()
    {
        var id = getNewOrderId();
        var requirements = DrawRequirements();
        var rewardGold = requirements.Sum(static requirement => OrderBalance.GetRewardGold(requirement.Key, requirement.Value));
        if (rewardGold < 0)
        {
            EngineConsole.LogError($"[OrderProvider] Reward gold was less then 0({rewardGold}), defaulting to 0");
            rewardGold = 0;
        }

        var customer = getRandomCustomer();
        var order = new OrderData
        {
            id = id,
            requirements = requirements,
            rewardGold = rewardGold,
            rewardXp = OrderBalance.GetRewardXp(),
            customer = customer,
            story = DrawStory(customer),
        };
        Orders.activeOrders.Add(order);
        AnalyticsUtils.SendNewOrderEvent(id, order.rewardGold, order.rewardXp, requirements);
    }

    /// <summary>How the order that is being made chooses its products.</summary>
    public string GetOrderType()
    {
        var config = ConfigUtils.config.orders;
        var id = Orders.lastGivenOrderId;

        // The last one that fits always asks for something that the player can make.
        if (OpenOrders >= MaxOrders - 1)
        {
            return OrderType_failsafe;
        }

        if (id % config.everyNthOrderWeighted == 0)
        {
            return OrderType_weighted;
        }

        return id % config.everyNthOrderFailsafe == 0 ? OrderType_failsafe : OrderType_random;
    }

    /// <summary>What an ordinary order may ask for; drawn anew with each call.</summary>
    public string[] getUnlockedItemTypes()
    {
        var drawn = ConfigUtils.config.products.Where(static product => product.Value.includeChance > GameRandom.Range(0f, 1f));
        return [.. drawn.Select(static product => product.Key).Where(IsUnlocked)];
    }

    /// <summary>What the player can make now from what stands on the farm; not from a plant that he has found before it is sold.</summary>
    public string[] getFailsafeItemTypes()
    {
        var pool = Pools.sharedInstance.game!;
        var types = pool.GetGroup(GameMatcher.Crop).Entities.Select(static e => e.crop.data.id).Distinct().Where(CropUtils.IsCropInStock).ToList();
        foreach (var e in pool.GetGroup(GameMatcher.Building).Entities)
        {
            AddOutputs(types, BuildingUtils.GetBuildingConfig(e.building.data.id).recipes);
        }

        foreach (var e in pool.GetGroup(GameMatcher.Animal).Entities)
        {
            var animal = AnimalUtils.GetAnimalConfig(e.animal.data.id);
            if (types.Contains(animal.animalFeed) && !types.Contains(animal.productId))
            {
                types.Add(animal.productId);
            }
        }

        return types.Count > 0 ? [.. types] : ["tomato"];
    }

    public int getRequirementCount() => Math.Min(MaxRequirements, getUnlockedItemTypes().Length);

    public int getNewOrderId() => ++Orders.lastGivenOrderId;

    /// <summary>Somebody who is not waiting already and has not just been served.</summary>
    public int getRandomCustomer()
    {
        var (factory, customer) = (CustomerVisualFactory.Instance, CustomerVisualFactory.Instance.GetRandomCustomer());
        for (var asked = 0; asked < factory.customerVisuals.Length && IsKnownFace(customer); asked++)
        {
            customer = (customer + 1) % factory.customerVisuals.Length;
        }

        return customer;
    }

    /// <summary>Mostly what fits the customer's face, now and then what anybody may say.</summary>
    private static string DrawStory(int customer)
    {
        var (config, id) = (ConfigUtils.config.orders, CustomerVisualFactory.Instance.GetCustomer(customer).name.ToLowerInvariant());
        var own = config.words?.GetValueOrDefault(id) ?? [];
        return own.Count > 0 && GameRandom.Range(0, OwnStories + 1) < OwnStories ? TellNext(id, own) : TellNext(Anybody, config.stories);
    }

    /// <summary>Goes on where that customer stopped, so that each story is told before one comes back. Farms begin at different places.</summary>
    private static string TellNext(string teller, List<string> stories)
    {
        var next = (int)((uint)Orders.nextStories.GetValueOrDefault(teller, Orders.lastGivenOrderId) % stories.Count);
        Orders.nextStories[teller] = next + 1;
        return stories[next];
    }

    /// <summary>Whether orders may ask for a product. A processed one opens with what it is made of.</summary>
    private static bool IsUnlocked(string id)
    {
        var product = ProductUtils.GetProductConfig(id);
        if (product.type == "basic")
        {
            return Orders.lastGivenOrderId >= product.unlockForOrdersAtOrderNumber;
        }

        var makerLevel = ProductUtils.GetProductBuildingConfig(id)?.unlockLevel ?? AnimalUtils.GetProductAnimalConfig(id)?.unlockLevel;
        return ProductUtils.GetIngredient(id) is { } ingredient
            && Player.xpLevel >= makerLevel
            && CropUtils.IsCropInStock(ingredient.Id)
            && Orders.lastGivenOrderId >= ProductUtils.GetProductConfig(ingredient.Id).unlockForOrdersAtOrderNumber;
    }

    /// <summary>Adds what a building of the first level can make of products that are there.</summary>
    private static void AddOutputs(List<string> types, RecipeData[,] recipes)
    {
        for (var column = 0; column < recipes.GetLength(1); column++)
        {
            var recipe = recipes[0, column];
            if (recipe.inputId.All(types.Contains))
            {
                types.AddRange(recipe.outputId.Except(types).ToArray());
            }
        }
    }

    /// <summary>Weighs a product by how much of it, or of what it is made of, lies in storage.</summary>
    private static int Weigh(string id)
    {
        if (!Player.products.ContainsKey(id))
        {
            return 1;
        }

        var (measure, amount) = (id, (float)ProductUtils.GetNumberOfProduct(id));
        if (ProductUtils.GetIngredient(id) is { } ingredient)
        {
            measure = ingredient.Id;
            amount = amount >= 1 ? amount * ingredient.Amount : ProductUtils.GetNumberOfProduct(ingredient.Id);
        }

        var weight = MathF.Ceiling(amount / ProductUtils.GetProductConfig(measure).capacityModifier);
        return weight >= 1 && float.IsFinite(weight) ? (int)Math.Min(weight, HighestWeight) : 1;
    }

    private bool IsKnownFace(int customer) => customer == _lastServed || Orders.activeOrders.Exists(order => order.customer == customer);

    private Dictionary<string, int> DrawRequirements()
    {
        var count = getRequirementCount();
        var type = GetOrderType();
        var candidates = type == OrderType_failsafe ? getFailsafeItemTypes() : getUnlockedItemTypes();
        if (candidates.Length == 0)
        {
            candidates = getFailsafeItemTypes();
        }

        // An order that asks for nothing would pay for nothing.
        var picks = Math.Clamp(count, 1, candidates.Length);
        var weights = candidates.ToDictionary(static id => id, id => type == OrderType_weighted ? Weigh(id) : 1);
        var requirements = new Dictionary<string, int>();
        for (var i = 0; i < picks; i++)
        {
            var id = Util.weightedRandom(weights)!;
            requirements[id] = requirements.GetValueOrDefault(id) + OrderBalance.GetRequirementItemAmount(id);
        }

        return requirements;
    }
}
