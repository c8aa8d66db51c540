using Nexo;

namespace Vrelworks.Orchado;

/// <content>Creates orders.</content>
public partial class OrderProvider
{
    public const string OrderType_random = "OrderType_random";
    public const string OrderType_failsafe = "OrderType_failsafe";
    public const string OrderType_weighted = "OrderType_weighted";

    /// <summary>
    /// The maximum weight of a product in the random selection for an order. Prevents an overflow when all weights are added.
    /// </summary>
    private const float MaximumWeight = 1_000_000;

    /// <summary>How many of their own stories customers tell for each general story, on average.</summary>
    private const int OwnStoriesPerGeneralStory = 5;

    private const string GeneralStoriesKey = "anybody";

    /// <summary>Creates an order and adds it to the open orders.</summary>
    public void generate()
    {
        var orderId = getNewOrderId();
        var requirements = CreateRequirements();
        var rewardGold = requirements.Sum(static requirement => OrderBalance.GetRewardGold(requirement.Key, requirement.Value));
        if (rewardGold < 0)
        {
            EngineConsole.LogError($"[OrderProvider] Reward gold was less then 0({rewardGold}), defaulting to 0");
            rewardGold = 0;
        }

        var customerIndex = getRandomCustomer();
        var order = new OrderData
        {
            id = orderId,
            requirements = requirements,
            rewardGold = rewardGold,
            rewardXp = OrderBalance.GetRewardXp(),
            customer = customerIndex,
            story = SelectStory(customerIndex),
        };
        Orders.activeOrders.Add(order);
        AnalyticsUtils.SendNewOrderEvent(orderId, order.rewardGold, order.rewardXp, requirements);
    }

    /// <summary>Returns how the products of a new order are selected, as a constant such as <see cref="OrderType_random"/>.</summary>
    public string GetOrderType()
    {
        var config = ConfigUtils.config.orders;
        var lastOrderId = Orders.lastGivenOrderId;

        // The order that fills the last free place always contains only products that the player can make.
        if (OpenOrderCount >= MaxOrders - 1)
        {
            return OrderType_failsafe;
        }

        if (lastOrderId % config.everyNthOrderWeighted == 0)
        {
            return OrderType_weighted;
        }

        return lastOrderId % config.everyNthOrderFailsafe == 0 ? OrderType_failsafe : OrderType_random;
    }

    /// <summary>
    /// Returns the products that an ordinary order can contain. Randomly leaves out some products, so the result differs between calls.
    /// </summary>
    public string[] getUnlockedItemTypes()
    {
        var selected = ConfigUtils.config.products.Where(static product => product.Value.includeChance > GameRandom.Range(0f, 1f));
        return [.. selected.Select(static product => product.Key).Where(IsUnlocked)];
    }

    /// <summary>
    /// Returns the products that the player can make with the plants, buildings and animals on the farm. Excludes plants that the shop does
    /// not sell yet.
    /// </summary>
    public string[] getFailsafeItemTypes()
    {
        var pool = Pools.sharedInstance.game!;
        var cropIds = pool.GetGroup(GameMatcher.Crop).Entities.Select(static entity => entity.crop.data.id);
        var productIds = cropIds.Distinct().Where(CropUtils.IsCropInStock).ToList();
        foreach (var entity in pool.GetGroup(GameMatcher.Building).Entities)
        {
            AddProducibleProducts(productIds, BuildingUtils.GetBuildingConfig(entity.building.data.id).recipes);
        }

        foreach (var entity in pool.GetGroup(GameMatcher.Animal).Entities)
        {
            var animal = AnimalUtils.GetAnimalConfig(entity.animal.data.id);
            if (productIds.Contains(animal.animalFeed) && !productIds.Contains(animal.productId))
            {
                productIds.Add(animal.productId);
            }
        }

        // Every player can grow tomatoes, even if there are no plants on the farm.
        return productIds.Count > 0 ? [.. productIds] : ["tomato"];
    }

    public int getRequirementCount() => Math.Min(MaxRequirements, getUnlockedItemTypes().Length);

    public int getNewOrderId() => ++Orders.lastGivenOrderId;

    /// <summary>Returns the index of a random customer who has no open order and was not the last one to be served.</summary>
    public int getRandomCustomer()
    {
        var factory = CustomerVisualFactory.Instance;
        var customerCount = factory.customerVisuals.Length;
        var customerIndex = factory.GetRandomCustomer();
        for (var attempt = 0; attempt < customerCount && IsRecentCustomer(customerIndex); attempt++)
        {
            customerIndex = (customerIndex + 1) % customerCount;
        }

        return customerIndex;
    }

    /// <summary>Returns the story for an order: usually one of the customer's own, and otherwise one that fits any customer.</summary>
    private static string SelectStory(int customerIndex)
    {
        var config = ConfigUtils.config.orders;
        var customerId = CustomerVisualFactory.Instance.GetCustomer(customerIndex).name.ToLowerInvariant();
        var ownStories = config.words?.GetValueOrDefault(customerId) ?? [];
        var tellsOwnStory = ownStories.Count > 0 && GameRandom.Range(0, OwnStoriesPerGeneralStory + 1) < OwnStoriesPerGeneralStory;
        return tellsOwnStory ? GetNextStory(customerId, ownStories) : GetNextStory(GeneralStoriesKey, config.stories);
    }

    /// <summary>
    /// Returns the next story for an order. No story is repeated before all others in the list have been used. The number of the order
    /// determines which story comes first.
    /// </summary>
    /// <param name="indexKey">The key under which the index of the next story is stored.</param>
    private static string GetNextStory(string indexKey, List<string> stories)
    {
        var storedIndex = Orders.nextStories.GetValueOrDefault(indexKey, Orders.lastGivenOrderId);

        // The number can be outside the list: it may be an order number, or come from a version with more stories.
        var index = (int)((uint)storedIndex % stories.Count);
        Orders.nextStories[indexKey] = index + 1;
        return stories[index];
    }

    /// <summary>
    /// Returns whether orders can contain a product yet. For a processed product, the player must have unlocked its ingredient, and the
    /// building or animal that makes it.
    /// </summary>
    private static bool IsUnlocked(string id)
    {
        var product = ProductUtils.GetProductConfig(id);
        if (product.type == "basic")
        {
            return Orders.lastGivenOrderId >= product.unlockForOrdersAtOrderNumber;
        }

        var ingredient = ProductUtils.GetIngredient(id);
        if (ingredient == null)
        {
            return false;
        }

        var producerLevel = ProductUtils.GetProductBuildingConfig(id)?.unlockLevel ?? AnimalUtils.GetProductAnimalConfig(id)?.unlockLevel;
        var ingredientId = ingredient.Value.Id;
        return Player.xpLevel >= producerLevel
            && CropUtils.IsCropInStock(ingredientId)
            && Orders.lastGivenOrderId >= ProductUtils.GetProductConfig(ingredientId).unlockForOrdersAtOrderNumber;
    }

    /// <summary>Extends the list with the products that a level 1 building can make from the products already in the list.</summary>
    private static void AddProducibleProducts(List<string> productIds, RecipeData[,] recipes)
    {
        for (var column = 0; column < recipes.GetLength(1); column++)
        {
            var recipe = recipes[0, column];
            if (recipe.inputId.All(productIds.Contains))
            {
                productIds.AddRange(recipe.outputId.Except(productIds).ToArray());
            }
        }
    }

    /// <summary>
    /// Returns the weight of a product in the random selection for an order. The more of the product or its ingredient the player has, the
    /// higher the weight.
    /// </summary>
    private static int CalculateWeight(string id)
    {
        if (!Player.products.ContainsKey(id))
        {
            return 1;
        }

        // The amount of a processed product is converted to units of its ingredient. After the player has delivered all of the product,
        // its entry remains with the amount 0. The ingredients in their storage are then counted instead.
        var measuredId = id;
        float amount = ProductUtils.GetNumberOfProduct(id);
        var ingredient = ProductUtils.GetIngredient(id);
        if (ingredient != null)
        {
            measuredId = ingredient.Value.Id;
            amount = amount >= 1 ? amount * ingredient.Value.Amount : ProductUtils.GetNumberOfProduct(measuredId);
        }

        var weight = MathF.Ceiling(amount / ProductUtils.GetProductConfig(measuredId).capacityModifier);
        var isWeightValid = weight >= 1 && float.IsFinite(weight);
        return isWeightValid ? (int)Math.Min(weight, MaximumWeight) : 1;
    }

    private bool IsRecentCustomer(int customerIndex) =>
        customerIndex == _lastCustomerIndex || Orders.activeOrders.Exists(order => order.customer == customerIndex);

    private Dictionary<string, int> CreateRequirements()
    {
        var selectionCount = getRequirementCount();
        var orderType = GetOrderType();
        var candidates = orderType == OrderType_failsafe ? getFailsafeItemTypes() : getUnlockedItemTypes();
        if (candidates.Length == 0)
        {
            candidates = getFailsafeItemTypes();
        }

        // An order must contain at least one product, because an empty order would have no reward.
        selectionCount = Math.Clamp(selectionCount, 1, candidates.Length);
        var weights = candidates.ToDictionary(static id => id, id => orderType == OrderType_weighted ? CalculateWeight(id) : 1);
        var requirements = new Dictionary<string, int>();
        for (var i = 0; i < selectionCount; i++)
        {
            // The same product can be selected several times.
            var productId = Util.weightedRandom(weights)!;
            requirements[productId] = requirements.GetValueOrDefault(productId) + OrderBalance.GetRequirementItemAmount(productId);
        }

        return requirements;
    }
}
